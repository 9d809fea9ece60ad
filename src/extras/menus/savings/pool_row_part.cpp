/*
 * Puts the separate entities inside a savings row into the row's group when the row appears.
 */
#include "extras/menus/savings/pool_row_part.h"

#include "framework/system.h"
#include "menus/savings/savings_group.h"
#include "menus/savings/savings_views.h"

namespace game {

namespace {

class PoolRowPartSystem : public EntityLookup {
 public:
  struct RowNode : Node {
    Has<PoolGroupComponent> Group;
    Has<ProgressEntryView> View;
  };

  PoolRowPartSystem() { On<&PoolRowPartSystem::LinkRowParts>(); }

  void LinkRowParts(ComponentAddedEvent&, RowNode& row, Each<All<NodeWith<PoolRowPart>>> part) {
    // Parts of all rows arrive here, so the view above a part decides whether it belongs to this
    // row.
    if (part->Its->GetComponentInParent<ProgressEntryView>() != Ref<ProgressEntryView>(&*row.View)) return;
    // The part may still be in a group from before and has to leave it before joining the new one.
    part->Entity->RemoveComponentIfPresent<PoolGroupComponent>();
    part->Entity->JoinGroup<PoolGroupComponent>(row.Group->Key);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, PoolRowPartSystem);

}  // namespace

}  // namespace game
