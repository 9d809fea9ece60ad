#include "menus/items/twin_markers.h"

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
  using ViewNode = NodeWith<DualMarkerView>;
  struct CountedNode : ViewNode {
    Has<OwnedQuantityComponent> Counter;
  };
  struct UsedNode : CountedNode {
    Has<FlaggedMarker> Used;
  };
  struct NamedNode : NodeWith<TwinMarkerLabel> {
    Has<ItemTextComponent> Text;
  };
  using ItemChange = AnyOf<When<ComponentAddedEvent, CountedNode>, When<ItemCountChangedEvent, CountedNode>,
                           When<ComponentAddedEvent, UsedNode>, When<ComponentRemovedEvent, UsedNode>>;

  TwinMarkerSystem() {
    OnLate<&TwinMarkerSystem::Hide>();  // late, because Show can handle the same event and must run first
    On<&TwinMarkerSystem::Show>();
    On<&TwinMarkerSystem::ShowName>();
  }

  void Hide(ComponentRemovedEvent&, AnyOf<ViewNode, CountedNode> removed) {
    const ViewNode& view = removed;
    if (view.Its->FirstMarker && view.Its->SecondMarker) view.Its->SetBothVisible(false);
  }
  void Show(ItemChange change, Self<CountedNode> item) {
    if (!item->Its->FirstMarker || !item->Its->SecondMarker) return;  // the card is being destroyed
    // During a ComponentRemovedEvent, the item still has the FlaggedMarker that it loses.
    const bool isUsed = !change.Is<ComponentRemovedEvent>() && item->Entity->HasComponentOf<FlaggedMarker>();
    item->Its->SetFirstVisible(item->Counter->Quantity == 0 && !isUsed);
    item->Its->SetSecondVisible(true);
  }
  void ShowName(ComponentAddedEvent&, NamedNode& item) { item.Its->Label->SetContent(item.Text->Name); }
};
INSTALL("MenuScreensInstaller.Install", 500, TwinMarkerSystem);

}  // namespace
}  // namespace game
