/*
 * Checks how step indicators, price icons and slot icons follow the entities they belong to. The
 * tests build the views by hand and attach them to entities as components; the binding system then
 * connects them with thresholds, prices and counters through shared groups. The expectations come
 * without a run of frames in between, so an update has to happen within the change itself. A value
 * changed in place is announced by an event, while adding or removing a component is enough on its
 * own.
 */
#include "menus/upgrades/screen/slot_view_binding.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_world.h"
#include "menus/upgrades/currency_icons.h"
#include "model/items/entity_looks.h"
#include "model/items/module_components.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/busy_panel.h"
#include "ui/lists/entity_marks.h"

using namespace game;

namespace {

using namespace test;

class SlotViews : public ItemTest {
 protected:
  SlotViews() : ItemTest({"SlotViewBindingSystem"}) {}

  Ref<Text> Label() { return Ui::Label(*Canvas, "Label"); }
};

TEST_F(SlotViews, ASlotShowsThatItsNextStepIsPossible) {
  IEntity &steps = Entity("Steps"), &slot = Entity("Slot");
  for (IEntity* member : {&steps, &slot}) member->JoinGroup<ItemSlotGroupComponent>(slot.Id());
  auto& thresholds = steps.AddComponentOf<StepThresholds>();
  thresholds.Thresholds = {10};
  steps.AddComponentOf<ProgressPointsComponent>().Points = 10;
  auto view = Add("Slot")->AddComponent<SlotIndicator>();
  view->Indicator = Ui::Hidden(*Canvas, "Indicator");
  // The view arrives after its data and has to pick it up at once. Reaching the threshold is
  // enough: 10 points meet a threshold of 10.
  slot.AddComponent(view);
  EXPECT_TRUE(view->Indicator->ActiveSelf());
  thresholds.NextStep = 1;  // there is no such step
  Engine().ScheduleEventOfType<ItemLevelChangedEvent>(steps);
  EXPECT_FALSE(view->Indicator->ActiveSelf());
  steps.RemoveComponentOf<StepThresholds>();
  // The new component starts with its default NextStep again, and the 10 points are still there.
  steps.AddComponentOf<StepThresholds>([](auto& late) { late.Thresholds = {10}; });
  EXPECT_TRUE(view->Indicator->ActiveSelf()) << "the thresholds arrived after the slot";
}

TEST_F(SlotViews, ATableShowsThePricesOfItsSlots) {
  struct Case {
    const char* Price;  // empty if the slot has no price
    int Owned;          // -1 if the amount is not counted
    EntityId Group;     // group of the slot; the table is in group 100
    bool IsCommon;
    const char* Icon;
    Color Tint;
  };
  // In group 101, an ordinary slot leaves its view untouched, while a common slot is served as if
  // it were in the table's group.
  const Case cases[] = {{"", -1, 100, false, "", Color::Gray},        {"gear", -1, 100, false, "gear", Color::White},
                        {"gear", 0, 100, false, "gear", Color::Gray}, {"gear", 1, 100, false, "gear", Color::White},
                        {"gear", 1, 101, false, "", Color::Red},      {"gear", 1, 101, true, "gear", Color::White}};
  auto table = Add("Prices")->AddComponent<CurrencyIconTable>();
  std::vector<IEntity*> counters;
  for (const Case& c : cases) {
    // The loop has to go by reference, because the position in the array becomes the index of the
    // slot.
    const auto place = static_cast<std::uint8_t>(&c - cases);
    auto view = Add("Price")->AddComponent<CurrencyIconView>();
    view->Icon = Ui::Icon(*Canvas, "Icon");
    view->ImageObject = Add("Image");
    view->Placeholder = Add("Placeholder");
    view->TintedGraphic = Label();
    // Only the untouched view of case 4 is expected to stay red.
    view->TintedGraphic->SetColor(Color::Red);
    table->Entries.push_back({place, view});
    IEntity &slot = Entity("Slot"), &price = Entity("Price"), &counter = *counters.emplace_back(&Entity("Counter"));
    // The slot's own id names the group, which keeps the prices and counters of the cases apart.
    for (IEntity* member : {&slot, &price, &counter}) member->JoinGroup<SlotPriceGroupComponent>(slot.Id());
    if (*c.Price) price.AddComponentOf<SlotPriceComponent>().SpriteKey = c.Price;
    if (c.Owned >= 0) counter.AddComponentOf<OwnedQuantityComponent>().Quantity = c.Owned;
    if (c.IsCommon) slot.AddComponentOf<CommonSlotMarker>();
    Put<SlotComponent>(slot, [&](auto& component) { component.Index = place; });
    slot.AddComponentOf<SlotFlagComponent>();
    slot.JoinGroup<ItemSlotGroupComponent>(c.Group);
  }
  IEntity& owner = Entity("Prices");
  owner.JoinGroup<ItemSlotGroupComponent>(EntityId{100});
  // The table comes after the slots, prices and counters, so its arrival alone has to fill in the
  // views.
  owner.AddComponent(table);
  for (const Case& c : cases) {
    const CurrencyIconView& view = *table->Entries[&c - cases].View;
    EXPECT_EQ(view.Icon->Key, c.Icon) << &c - cases;
    EXPECT_EQ(view.TintedGraphic->Color(), c.Tint) << &c - cases;
  }

  counters[3]->GetComponentOf<OwnedQuantityComponent>().Quantity = 0;
  Engine().ScheduleEventOfType<ItemCountChangedEvent>(*counters[3]);
  EXPECT_EQ(table->Entries[3].View->TintedGraphic->Color(), Color::Gray) << "the last piece was used";

  IEntity& slot = Entity("Slot");
  auto icon = Add("Slot")->AddComponent<SlotIconView>();
  icon->Icon = Ui::Icon(*Canvas, "Icon");
  slot.AddComponent(icon);
  // This time the data arrives after the view, and its removal has to clear the picture.
  Put<IconKeyComponent>(slot, [](auto& key) { key.Key = "gear"; });
  EXPECT_EQ(icon->Icon->Key, "gear");
  slot.RemoveComponentOf<IconKeyComponent>();
  EXPECT_EQ(icon->Icon->Key, "");
}

}  // namespace
