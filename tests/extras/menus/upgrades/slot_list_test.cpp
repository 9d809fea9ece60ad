/*
 * Checks that slots are tied to the buttons of a list through their shared group and their index.
 * The button's BusyPanel is attached to the slot entity, shows its waiting state and value, and is
 * detached when the list entity is deleted.
 */
#include "extras/menus/upgrades/slot_list.h"

#include "menus/items/item_world.h"
#include "menus/upgrades/screen/slot_view_binding.h"
#include "model/items/item_components.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/busy_panel.h"
#include "ui/lists/entity_marks.h"

using namespace game;

namespace {

using namespace test;

struct SlotList : ItemTest {
  SlotList() : ItemTest({"SlotViewBindingSystem", "SlotListSystem"}) {}
};

TEST_F(SlotList, AButtonIsBusyWhileItsSlotWaits) {
  auto list = Add("List")->AddComponent<IndexedSlotList>();
  std::vector<IEntity*> slots;
  for (std::uint8_t i = 0; i < 2; ++i) {
    auto view = list->Slots.emplace_back(Add("Button"))->AddComponent<BusyPanel>();
    view->GetGameObject()->AddComponent<CanvasGroup>();
    view->MainObject = Ui::Picture(*Canvas, "Main");
    view->Spinner = Ui::Picture(*Canvas, "Spinner");
    view->Caption = Ui::Label(*Canvas, "Label");
    IEntity& slot = *slots.emplace_back(&Entity("Slot"));
    Put<SlotComponent>(slot, [&](auto& place) { place.Index = i, place.Value = 7; });
    slot.AddComponentOf<SlotFlagComponent>();
    // Slot 0 gets group 100 and slot 1 group 101. The list joins 101, so only slot 1 finds its
    // button, at position 1.
    slot.JoinGroup<ItemSlotGroupComponent>(EntityId{100} + i);
  }
  IEntity& owner = Entity("List");
  owner.JoinGroup<ItemSlotGroupComponent>(EntityId{101});
  owner.AddComponent(list);
  EXPECT_FALSE(slots[0]->HasComponentOf<BusyPanel>()) << "the slot belongs to another list";
  auto view = list->Slots[1]->GetComponent<BusyPanel>();
  slots[1]->AddComponentOf<MarkedComponent>();
  EXPECT_TRUE(view->Busy);
  // The value changes while the slot is still marked. Once the mark is gone, the view must show 8,
  // not the 7 it was set up with.
  slots[1]->GetComponentOf<SlotComponent>().Value = 8;
  slots[1]->RemoveComponentOf<MarkedComponent>();
  EXPECT_FALSE(view->Busy);
  EXPECT_EQ(view->Value, 8);
  Engine().DeleteEntity(owner);
  EXPECT_FALSE(slots[1]->HasComponentOf<BusyPanel>());
}

}  // namespace
