/*
 * Connects the buttons of an `IndexedSlotList` to the slot entities that are joined to it through
 * `ItemSlotGroupComponent`, and drops the bindings when the list goes away.
 */
#include "extras/menus/upgrades/slot_list.h"

#include "framework/system.h"
#include "menus/upgrades/screen/slot_view_binding.h"
#include "model/items/item_components.h"
#include "ui/gauges/busy_panel.h"

namespace game {
namespace {

class SlotListSystem : public EntityLookup {
 public:
  struct ListNode : NodeWith<IndexedSlotList> {
    Has<ItemSlotGroupComponent> Group;
  };
  struct SlotNode : NodeWith<SlotComponent> {
    Has<SlotFlagComponent> Flag;
  };

  SlotListSystem() {
    On<&SlotListSystem::BindSlots>();
    On<&SlotListSystem::UnbindSlots>();
  }

  void BindSlots(ComponentAddedEvent&, ListNode& list, Joined<ItemSlotGroupComponent, NodeList<SlotNode>> slots) {
    for (SlotNode& slot : slots) {
      // The slot's own index picks the button, not its place in `slots`. Slots with an index
      // beyond the list get no button.
      if (const Ref<GameObject> button = list.Its->TryGet(slot.Its->Index))
        SlotButtons::Bind(button->GetComponent<BusyPanel>(), *slot.Entity);
    }
  }
  // This drops every binding of `SlotButtons`, not just those of the removed list.
  void UnbindSlots(ComponentRemovedEvent&, ListNode&) { SlotButtons::UnbindAll(); }
};
INSTALL("MenuScreensInstaller.Install", 500, SlotListSystem);

}  // namespace
}  // namespace game
