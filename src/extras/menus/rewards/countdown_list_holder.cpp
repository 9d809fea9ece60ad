/*
 * Lends a panel to the entity of its holder as soon as the holder's component is added, so the
 * panel has to be assigned before that.
 */
#include "extras/menus/rewards/countdown_list_holder.h"

#include "framework/system.h"
#include "ui/building/widget_tree.h"

namespace game {

namespace {

class CountdownListHolderSystem : public EntityLookup {
 public:
  CountdownListHolderSystem() { On<&CountdownListHolderSystem::Attach>(); }

  void Attach(ComponentAddedEvent&, NodeWith<CountdownListHolder>& holder) {
    WidgetTree::Lend(holder.Its->Panel, *holder.Entity);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, CountdownListHolderSystem);

}  // namespace

}  // namespace game
