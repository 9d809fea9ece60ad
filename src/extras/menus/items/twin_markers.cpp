#include "extras/menus/items/twin_markers.h"

#include "framework/system.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "platform/ui/text.h"
#include "ui/layout/object_pair.h"

namespace game {
namespace {

/// Shows the markers of an owned item: the first if the item is used up and not mounted, the second always.
class TwinMarkerSystem : public EntityLookup {
 public:
  struct CountedNode : NodeWith<DualMarkerView> {
    Has<OwnedQuantityComponent> Counter;
  };
  struct UsedNode : CountedNode {
    Has<FlaggedMarker> Used;
  };
  struct NamedNode : NodeWith<TwinMarkerLabel> {
    Has<ItemTextComponent> Text;
  };

  TwinMarkerSystem() {
    OnLate<&TwinMarkerSystem::Hide<NodeWith<DualMarkerView>>>();  // late, because Show may run in the same event
    OnLate<&TwinMarkerSystem::Hide<CountedNode>>();
    On<&TwinMarkerSystem::Show<ComponentAddedEvent, CountedNode>>();
    On<&TwinMarkerSystem::Show<ItemCountChangedEvent, CountedNode>>();
    On<&TwinMarkerSystem::Show<ComponentAddedEvent, UsedNode>>();
    On<&TwinMarkerSystem::Show<ComponentRemovedEvent, UsedNode>>();
    On<&TwinMarkerSystem::ShowName>();
  }

  template <class View>
  void Hide(ComponentRemovedEvent&, View& view) {
    if (view.Its->FirstMarker && view.Its->SecondMarker) view.Its->SetBothVisible(false);
  }
  template <class E, class Item>
  void Show(E&, Item& item) {
    if (!item.Its->FirstMarker || !item.Its->SecondMarker) return;  // the card is being destroyed
    // During a ComponentRemovedEvent, the item still has the FlaggedMarker that it loses.
    constexpr bool isTakenOff = std::is_same_v<E, ComponentRemovedEvent>;
    const bool isUsed = !isTakenOff && item.Entity->template HasComponentOf<FlaggedMarker>();
    item.Its->SetFirstVisible(item.Counter->Quantity == 0 && !isUsed);
    item.Its->SetSecondVisible(true);
  }
  void ShowName(ComponentAddedEvent&, NamedNode& item) { item.Its->Label->SetContent(item.Text->Name); }
};
INSTALL("MenuScreensInstaller.Install", 500, TwinMarkerSystem);

}  // namespace
}  // namespace game
