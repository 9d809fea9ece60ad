/*
 * Puts small views of the item menus on game objects, feeds them, and compares the texts, colours,
 * icons and fill they end up with. Some views are driven by direct calls, such as the segmented
 * bar and the entry. Others are added to an entity as components, and the installed systems then
 * carry changes of that entity and its group to the view. A field written directly does not
 * announce itself, so the tests follow such a write with an event or with a component being added
 * or removed before they look again.
 */
#include "menus/items/item_widgets.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/containers/container_rows.h"
#include "menus/items/item_details_panel.h"
#include "menus/items/item_entry_views.h"
#include "menus/items/item_world.h"
#include "menus/items/slot_view_binding.h"
#include "menus/navigation/menu_widgets.h"
#include "menus/store/offer_lists.h"
#include "menus/upgrades/item_cells.h"
#include "menus/upgrades/module_nodes.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/busy_panel.h"
#include "ui/gauges/loading_indicator.h"
#include "ui/layout/object_pair.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/row_list.h"
#include "ui/looks/entity_looks.h"
#include "ui/looks/reveal_clip.h"
#include "ui/tooltips/tooltip.h"

using namespace game;

namespace {

using namespace test;

// Installs the five systems that serve the views under test, on top of the item models that
// ItemTest puts in front of the list.
class ItemWidgets : public ItemTest {
 protected:
  ItemWidgets()
      : ItemTest({"BalancePriceLabelSystem", "CountBadgeSystem", "SlotViewBindingSystem", "ContentAmountRowsSystem",
                  "TwinMarkerSystem"}) {}

  Ref<Text> Label() { return Ui::Label(*Canvas, "Label"); }
};

TEST(CompactAmounts, AreShortenedFromTenMillionOn) {
  // The last whole number below the limit is still written in full. Larger amounts are cut and not
  // rounded: 2'999'999'999 gives 2KKK, where rounding would give 3KKK.
  const std::pair<std::int64_t, const char*> cases[] = {
      {0, "0"}, {9'999'999, "9999999"}, {10'000'000, "10KK"}, {2'999'999'999, "2KKK"}};
  for (auto [amount, text] : cases) EXPECT_EQ(CompactAmountLabel::FormatCompact(amount), text);
}

TEST_F(ItemWidgets, APriceIsRedWhileThePlayerCannotPayIt) {
  Ref<Text> text = Label();
  text->SetColor(Color::Green);
  auto label = text->GetGameObject()->AddComponent<CompactAmountLabel>();
  label->IsSecondary = true;
  // IsSecondary must be set before this, since the label fills itself from the market entity as it
  // is added. It then shows the token price 101 and not the coin price 5, and the player has 100
  // tokens.
  SellHull("Hull", 5, 101)->Market().AddComponent(label);
  EXPECT_EQ(text->Content(), "101");
  // While the price is too high, a new colour is only remembered. The text stays red and takes the
  // yellow, not the first green, once the price can be paid.
  label->SetColor(Color::Yellow);
  EXPECT_EQ(text->Color(), Color::Red);
  // A balance equal to the price is enough: 101 tokens pay for 101. The label compares again when
  // the event arrives.
  user.GetComponentOf<SecondaryBalanceComponent>().Amount = 101;
  Engine().ScheduleEventOfType<BalanceChangedEvent>(user);
  EXPECT_EQ(text->Color(), Color::Yellow);
}

TEST_F(ItemWidgets, ABadgeHidesWhenNothingIsLeft) {
  struct Cell : Behaviour, Receives<CountBadgeShown> {
    void On(const CountBadgeShown&) override {}
  };
  const Item box = SellContainer("Box", 0, {});
  Ref<GameObject> cell = Add("Cell");
  cell->AddComponent<Cell>();
  auto badge = cell->AddComponent<CountBadge>();
  badge->Label = Label();
  // Own gives the item a level as well as the quantity. The level is taken off first, so the badge
  // meets an entity that has just a count.
  Own(box, 4).RemoveComponentOf<LevelComponent>();
  box->Owned().AddComponent(badge);
  EXPECT_THAT(ShownTexts(Canvas), ElementsAre("4"));
  SetQuantity(box, 0);
  EXPECT_THAT(ShownTexts(Canvas), IsEmpty());
}

TEST_F(ItemWidgets, AScrollBarArrivesWhereItStood) {
  auto smoother = Add("Smoother")->AddComponent<ScrollSmoother>();
  smoother->Scrollbar = Add("Bar")->AddComponent<Scrollbar>();
  smoother->Scrollbar->SetValue(0.8f);
  smoother->Begin();
  Frame();
  // One frame after the start the bar stands at a tenth of its old value, 0.8 / 10 = 0.08.
  EXPECT_NEAR(smoother->Scrollbar->Value(), 0.08f, 1e-4f);
  Run(2);
  // The comparison is exact: the animation has to end on the stored value itself and not merely
  // close to it.
  EXPECT_EQ(smoother->Scrollbar->Value(), 0.8f);
  EXPECT_FALSE(smoother->Animating);
}

TEST_F(ItemWidgets, ARectangleGrowsFromTheSameStartEachTime) {
  auto rectangle = Ui::Fill(*Add("Picture"));
  rectangle->SetOffsetMin({40, 20});
  auto tween = Make([&](GameObject& object) {
    auto made = object.AddComponent<RectFillTween>();
    made->Targets = {rectangle};
    return made;
  });
  Run(1.1f);
  EXPECT_EQ(rectangle->OffsetMin(), Vector2(0, 0));
  // The offset is now 0, 0, where the first run ended. Enabling has to restore the 40, 20 from
  // before that run, at once and without a frame in between; otherwise a second run would have no
  // way left to go.
  tween->SetEnabled(true);
  EXPECT_EQ(rectangle->OffsetMin(), Vector2(40, 20));
}

TEST_F(ItemWidgets, SegmentsFillOneAfterTheOther) {
  auto bar = Add("Bar")->AddComponent<SegmentedFillBar>();
  for (int i = 0; i < 3; ++i)
    bar->Segments.push_back(Ui::Picture(*Canvas, "Segment")->GetGameObject()->AddComponent<RectRevealClip>());
  bar->CountText = Label();
  bar->ValueTip = Add("Tip")->AddComponent<TooltipSource>();
  // A total of 12 at 4 for each segment needs the three segments above. A value of 5 then fills
  // the first with 4 / 4 = 1, leaves 1 / 4 = 0.25 for the second and 0 for the third.
  bar->Configure(12, 4);
  bar->SetValue(5);
  std::vector<float> ends;
  for (auto& segment : bar->Segments) ends.push_back(segment->GetEnd());
  EXPECT_THAT(ends, ElementsAre(1, 0.25f, 0));
  EXPECT_EQ(bar->Segments[1]->GetComponent<Graphic>()->Color(), bar->PartialColor);
  // The label and the tooltip are compared as one joined string. The 1 in brackets matches the
  // single full segment.
  EXPECT_EQ(bar->CountText->Content() + bar->ValueTip->Text, "(1)5 / 12");
  // Configure accepts a segment size of 0, because it is called outside the expectation. The
  // division, and so the error, comes with the next value.
  bar->Configure(12, 0);
  EXPECT_THROW(bar->SetValue(5), DivideByZeroError);
}

TEST_F(ItemWidgets, TimeLeftIsInHoursOnTheLastDay) {
  auto view = Add("Time")->AddComponent<OfferTimeLeftLabel>();
  view->Label = Label();
  // Exactly 24 hours still counts as the last day and is shown in hours; 72 hours become 72 / 24 =
  // 3 days.
  for (auto [hours, text] : {std::pair{5.0f, "5 h"}, {24, "24 h"}, {72, "3 d"}}) {
    view->ShowTimeLeft(hours * 3600);
    EXPECT_EQ(view->Label->Content(), text);
  }
}

TEST_F(ItemWidgets, AButtonIsBusyWhileItsSlotWaits) {
  auto list = Add("List")->AddComponent<IndexedSlotList>();
  std::vector<IEntity*> slots;
  for (std::uint8_t i = 0; i < 2; ++i) {
    auto view = list->Slots.emplace_back(Add("Button"))->AddComponent<BusyPanel>();
    view->GetGameObject()->AddComponent<CanvasGroup>();
    view->MainObject = Ui::Picture(*Canvas, "Main");
    view->Spinner = Ui::Picture(*Canvas, "Spinner");
    view->Caption = Label();
    IEntity& slot = *slots.emplace_back(&Entity("Slot"));
    // The index picks the button in the list, so it has to match the position at which the button
    // was added above.
    Put<SlotComponent>(slot, [&](auto& place) { place.Index = i, place.Value = 7; });
    slot.AddComponentOf<SlotFlagComponent>();
    slot.JoinGroup<ItemSlotGroupComponent>(EntityId{100} + i);
  }
  IEntity& owner = Entity("List");
  // The list shares group 101 with the second slot only. The first slot is in group 100 and gets
  // no button, although the list has one at its index 0.
  owner.JoinGroup<ItemSlotGroupComponent>(EntityId{101});
  owner.AddComponent(list);
  EXPECT_FALSE(slots[0]->HasComponentOf<BusyPanel>()) << "it is of another list";
  auto view = list->Slots[1]->GetComponent<BusyPanel>();
  slots[1]->AddComponentOf<MarkedComponent>();
  EXPECT_TRUE(view->Busy);
  // The new value is written while the slot is still marked. Removing the mark has to end the busy
  // state and also bring the 8 into the view.
  slots[1]->GetComponentOf<SlotComponent>().Value = 8;
  slots[1]->RemoveComponentOf<MarkedComponent>();
  EXPECT_FALSE(view->Busy);
  EXPECT_EQ(view->Value, 8);
  // The slots outlive their list, so its end has to take the views off them again.
  Engine().DeleteEntity(owner);
  EXPECT_FALSE(slots[1]->HasComponentOf<BusyPanel>());
}

TEST_F(ItemWidgets, ASlotSaysWhenItsNextStepCanBeTaken) {
  IEntity &steps = Entity("Steps"), &slot = Entity("Slot");
  for (IEntity* member : {&steps, &slot}) member->JoinGroup<ItemSlotGroupComponent>(slot.Id());
  // The single step needs 10 points and the player has exactly 10, which is enough. NextStep is a
  // position in this list, so 1 points past its end.
  auto& thresholds = steps.AddComponentOf<StepThresholds>();
  thresholds.Thresholds = {10};
  steps.AddComponentOf<ProgressPointsComponent>().Points = 10;
  auto view = Add("Slot")->AddComponent<SlotIndicator>();
  view->Indicator = Ui::Hidden(*Canvas, "Indicator");
  slot.AddComponent(view);
  EXPECT_TRUE(view->Indicator->ActiveSelf());
  thresholds.NextStep = 1;  // there is none
  Engine().ScheduleEventOfType<ItemLevelChangedEvent>(steps);
  EXPECT_FALSE(view->Indicator->ActiveSelf());
}

TEST_F(ItemWidgets, ATableShowsWhatItsSlotsCost) {
  struct Case {
    const char* Price;  // empty: none
    int Owned;          // -1: not counted
    EntityId Group;     // the table is in 100
    bool IsCommon;
    const char* Icon;
    Color Tint;
  };
  // Without a price there is no icon and the tint is gray. With a price, an uncounted currency or
  // a quantity above 0 gives white, and a counted quantity of 0 gives gray. A slot of group 101 is
  // not served by the table in group 100, unless it has the common marker.
  const Case cases[] = {{"", -1, 100, false, "", Color::Gray},        {"gear", -1, 100, false, "gear", Color::White},
                        {"gear", 0, 100, false, "gear", Color::Gray}, {"gear", 1, 100, false, "gear", Color::White},
                        {"gear", 1, 101, false, "", Color::Red},      {"gear", 1, 101, true, "gear", Color::White}};
  auto table = Add("Prices")->AddComponent<CurrencyIconTable>();
  for (const Case& c : cases) {
    // The position in the array serves both as the place of the table entry and as the index of
    // the slot, which is how the two are matched.
    const auto place = static_cast<std::uint8_t>(&c - cases);
    auto view = Add("Price")->AddComponent<CurrencyIconView>();
    view->Icon = Ui::Icon(*Canvas, "Icon");
    view->ImageObject = Add("Image");
    view->Placeholder = Add("Placeholder");
    view->TintedGraphic = Label();
    // Red is a tint that the table does not set in these cases, so a label that is still red shows
    // that its slot was passed over.
    view->TintedGraphic->SetColor(Color::Red);
    table->Entries.push_back({place, view});
    IEntity &slot = Entity("Slot"), &price = Entity("Price"), &counter = Entity("Counter");
    // Price and counter are separate entities. They belong to the slot through a group that
    // carries the slot's id.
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
  owner.AddComponent(table);
  for (const Case& c : cases) {
    const CurrencyIconView& view = *table->Entries[&c - cases].View;
    EXPECT_EQ(view.Icon->Key, c.Icon) << &c - cases;
    EXPECT_EQ(view.TintedGraphic->Color(), c.Tint) << &c - cases;
  }

  IEntity& slot = Entity("Slot");
  auto icon = Add("Slot")->AddComponent<SlotIconView>();
  icon->Icon = Ui::Icon(*Canvas, "Icon");
  slot.AddComponent(icon);
  Put<IconKeyComponent>(slot, [](auto& key) { key.Key = "gear"; });
  EXPECT_EQ(icon->Icon->Key, "gear");
  // Removing the key clears the icon, so the view does not keep the picture of a former item.
  slot.RemoveComponentOf<IconKeyComponent>();
  EXPECT_EQ(icon->Icon->Key, "");
}

TEST_F(ItemWidgets, AnEntryShowsItsValuesAndBonuses) {
  auto entry = Add("Entry")->AddComponent<ItemEntryView>();
  for (auto* label : {&entry->Title, &entry->ValueText, &entry->BonusTextA, &entry->BonusTextB}) *label = Label();
  entry->Icon = Ui::Icon(*Canvas, "Icon");
  entry->KindIcon = Ui::Icon(*Canvas, "Kind");
  entry->KindIcon->Keys = entry->KindIcon->Names = {"first", "second"};
  entry->ActionButton = Add("Action")->AddComponent<Button>();
  // The line break is dropped from the title and emphasis makes it bold. The three values are
  // written in the order A, C, B, hence 1/3/2, and the kind index 1 picks the second key.
  entry->Setup({.KindIndex = 1, .Title = "Long<br> name", .Emphasise = true, .A = 1, .B = 2, .C = 3},
               {.BonusA = 10, .BonusB = 20, .Locked = true});
  EXPECT_THAT(ShownTexts(Canvas), ElementsAre("<b>Long name</b>", "1/3/2", "+10%", "+20%"));
  EXPECT_EQ(entry->KindIcon->Key, "second");
  EXPECT_FALSE(entry->ActionButton->Interactable());
  // With two values C is left out. The empty title leaves the earlier one standing, whereas the
  // bonuses are written again as 0.
  entry->Setup({.A = 1, .B = 2, .C = 3, .TwoValues = true}, {});
  EXPECT_THAT(ShownTexts(Canvas), ElementsAre("<b>Long name</b>", "1/2", "+0%", "+0%"));
}

TEST_F(ItemWidgets, MarkedAmountsTakeTheFirstRowsAndZeroesNone) {
  auto list = Add("List")->AddComponent<RowList>();
  for (int i = 0; i < 3; ++i) {
    list->Rows.push_back(Ui::Add<AmountHolder>(*Canvas, "Row", [](AmountHolder& holder) {
      GameObject& row = *holder.GetGameObject();
      Ui::OwnEntity(row);
      holder.Label = Ui::Label(row, "Amount");
      holder.Mark = Ui::Child(row, "Mark");
      row.AddComponent<LoadingIndicator>()->Indicator = Ui::Child(row, "Indicator");
    }));
  }
  IEntity& owner = Entity("List");
  // The marked amounts are placed first: 0 is skipped without using up a row, 7 takes row 0, and
  // the indicated 5 follows in row 1. The third row shows nothing.
  Put<ContentAmountLists>(owner, [](auto& amounts) { amounts.Indicated = {5}, amounts.Marked = {0, 7}; });
  owner.AddComponent(list);
  EXPECT_THAT(ShownTexts(Canvas), ElementsAre("7", "5"));
  EXPECT_TRUE(list->Rows[0]->GetComponent<AmountHolder>()->Mark->ActiveSelf());
  EXPECT_TRUE(list->Rows[1]->GetComponent<LoadingIndicator>()->IsVisible());
}

TEST_F(ItemWidgets, TheFirstMarkerIsForAnItemThatIsUsedUp) {
  // A quantity of 0 means used up and turns the first marker on; 1 has to leave it off.
  for (std::int64_t quantity : {0, 1}) {
    auto view = Add("View")->AddComponent<DualMarkerView>();
    view->FirstMarker = Label();
    view->SecondMarker = Label();
    IEntity& item = Own(Sell<CategoryMarker3>("Paint"), quantity);
    item.AddComponent(view);
    EXPECT_EQ(IsActive(view->FirstMarker), quantity == 0);
    // The view stays in the scene after its item is gone, so both markers have to be switched off
    // by then.
    Engine().DeleteEntity(item);
    EXPECT_FALSE(IsActive(view->FirstMarker) || IsActive(view->SecondMarker));
  }
}

}  // namespace
