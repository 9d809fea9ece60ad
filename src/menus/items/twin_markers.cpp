#include "menus/items/twin_markers.h"

#include "framework/system.h"
#include "model/items/item_components.h"
#include "platform/ui/text.h"
#include "ui/layout/object_pair.h"

namespace game {
namespace {

/// The markers on the view of an owned item: the first for one that is used up and not mounted, the second for any.
class TwinMarkerSystem : public EntityLookup {
 public:
  struct CountedNode : NodeWith<DualMarkerView> {
    Has<OwnedQuantityComponent> Counter;
  };
  struct NamedNode : NodeWith<TwinMarkerLabel> {
    Has<ItemTextComponent> Text;
  };

  TwinMarkerSystem() {
    On<&TwinMarkerSystem::Hide<NodeWith<DualMarkerView>>>();
    On<&TwinMarkerSystem::Hide<CountedNode>>();
    On<&TwinMarkerSystem::Show>();
    On<&TwinMarkerSystem::ShowName>();
  }

  template <class View>
  void Hide(ComponentRemovedEvent&, View& view) {
    if (view.Its->FirstMarker && view.Its->SecondMarker) view.Its->SetBothVisible(false);
  }
  void Show(ComponentAddedEvent&, CountedNode& item) {
    item.Its->SetFirstVisible(item.Counter->Quantity == 0 && !item.Entity->HasComponentOf<FlaggedMarker>());
    item.Its->SetSecondVisible(true);
  }
  void ShowName(ComponentAddedEvent&, NamedNode& item) { item.Its->Label->SetContent(item.Text->Name); }
};
INSTALL("MenuScreensInstaller.Install", 500, TwinMarkerSystem);

}  // namespace
}  // namespace game
