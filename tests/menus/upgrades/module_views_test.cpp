/*
 * Checks the widgets of the upgrade screens one by one: summaries, cards, tooltips, bars, prices,
 * styles and the stats panel. A widget is built in code or copied from its prefab, given a module
 * or plain values, and then judged by its visible texts, colours and active objects. The stats
 * panel is also driven by events, where a selected row decides what it lists and a purchase leads
 * from the panel to the dialog and back. PlayerPrefs hold the display mode of the stats, so that
 * test depends on state outside its widgets.
 */
#include "content/pictures/sprite_by_key_image.h"
#include "menus/home/user_level_view.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/navigation/menu_widgets.h"
#include "menus/upgrades/cost_views.h"
#include "menus/upgrades/input_popup.h"
#include "menus/upgrades/item_cells.h"
#include "menus/upgrades/item_info_views.h"
#include "menus/upgrades/level_captions.h"
#include "menus/upgrades/module_world.h"
#include "menus/upgrades/stats/item_stats_panel.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "menus/upgrades/stats/stat_display_mode_system.h"
#include "menus/upgrades/stats/stat_tooltip.h"
#include "menus/upgrades/stats/stats_panel_entries.h"
#include "menus/upgrades/style_group.h"
#include "menus/upgrades/toggle_option_item.h"
#include "menus/upgrades/upgrade_item_view.h"
#include "menus/upgrades/view_parts.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/reveal_clip.h"

using namespace game;
using namespace test;
using testing::ElementsAre;

namespace {

using testing::FloatNear;
using testing::Pointwise;

class ModuleViews : public ModuleTest {
 protected:
  ModuleViews()
      : ModuleTest({"StatDisplayModeSystem", "RewardBundleSystem", "EntityListPanelSystem", "PurchasableEntrySystem"}) {
  }

  template <class T>
  Ref<T> Copy() {
    // The template keyword is needed because the type of the copied object depends on T.
    return Object::Instantiate(T::Prefab(), Canvas->GetTransform())->template GetComponent<T>();
  }
  Ref<ItemStatsPanel> StatsPanel() {
    // The comma operator runs OwnEntity() first, so the object has its entity before the panel is
    // built on it.
    return Make([](GameObject& object) { return Ui::OwnEntity(object), ItemStatsPanel::Build(object); });
  }
};

TEST_F(ModuleViews, ASummaryShowsTheMainStatsOfAHull) {
  const auto summary = Make(&UpgradeItemSummary::Build);
  auto& details = hull->Market().GetComponentOf<ItemDetailsComponent>();
  details.Caption = "Heavy class";
  details.Entries = {{"Speed", 0.5f}};
  // Drops the events of the setup, so that the ItemSelectedEvent found below comes from Show().
  Events.clear();
  summary->Show(hull, "Scout", 7);
  Run(0.5f);
  EXPECT_THAT(Events, testing::Contains("ItemSelectedEvent"));
  EXPECT_THAT(ShownTexts(summary), ElementsAre("Hull", "Heavy class", "Level Scout", "7", "Speed"));
  // Keeps "Speed" and adds two copies of "More", so the list grows from one entry to three and the
  // second row must become active.
  details.Entries.resize(3, {"More", 1});
  summary->Show(hull, "Scout", 7);
  EXPECT_TRUE(IsActive(summary->Rows[1]));
  summary->HideMarker();
  EXPECT_FALSE(IsActive(summary->LevelDisplay));
}

TEST_F(ModuleViews, APriceTableKnowsItsCurrencies) {
  auto table = Add("Table")->AddComponent<CurrencyIconTable>();
  const auto view = Make([](GameObject& object) {
    auto currency = object.AddComponent<CurrencyIconView>();
    currency->Icon = Ui::Icon(object, "Icon");
    currency->ImageObject = currency->Icon->GetGameObject();
    currency->TintedGraphic = currency->Icon->GetComponent<Graphic>();
    currency->Placeholder = Ui::Child(object, "Placeholder");
    return currency;
  });
  // The view is stored under 3 alone, so the lookup of 2 gives null and the lookup of 3 gives a
  // view that can be used at once.
  table->Entries = {{3, view}};
  EXPECT_FALSE(table->Lookup(2));
  table->Lookup(3)->Set("coin", false);
  EXPECT_TRUE(view->ImageObject->ActiveSelf() && !view->Placeholder->ActiveSelf());
  EXPECT_EQ(view->TintedGraphic->Color(), view->ColourB);
  view->Set("", true);
  EXPECT_TRUE(view->Placeholder->ActiveSelf() && !view->ImageObject->ActiveSelf());
}

TEST_F(ModuleViews, ThePartsOfAnInfoRowAppearWhenTheyAreSet) {
  const auto row = Make([](GameObject& object) {
    auto info = object.AddComponent<ItemInfoRowView>();
    info->IconObject = Ui::Icon(object, "Icon")->GetGameObject();
    info->ValueText = Ui::Label(object, "Value");
    info->ValueObject = info->ValueText->GetGameObject();
    info->TextElement = Ui::Label(object, "Text");
    // The row itself is the object to show, so SetShown(false) hides it with all its parts.
    info->ShownObject = Ref<GameObject>(&object);
    // The parts start hidden, so a text can appear only after its own method has been called.
    for (auto& part : {info->IconObject, info->ValueObject, info->TextElement->GetGameObject()}) part->SetActive(false);
    return info;
  });
  row->ShowText("Damage");
  EXPECT_THAT(ShownTexts(row), ElementsAre("Damage"));
  row->ShowValue("12");
  row->ShowIcon("gun");
  // The value comes first although it was set last, because its label was created before the one
  // for the text.
  EXPECT_THAT(ShownTexts(row), ElementsAre("12", "Damage"));
  EXPECT_EQ(row->IconObject->GetComponent<SpriteByKeyImage>()->Key, "gun");
  row->SetShown(false);
  EXPECT_FALSE(row->IsShown());

  auto panel = Add("Panel")->AddComponent<FourTextPanel>();
  panel->Moved = Add("Moved");
  panel->Moved->GetComponent<RectTransform>()->SetAnchoredPosition({5, 6});
  panel->ResetPosition();
  EXPECT_EQ(panel->Moved->GetComponent<RectTransform>()->AnchoredPosition(), Vector2());
}

TEST_F(ModuleViews, APopupAsksForATextAndAToggleForAnOption) {
  const auto popup = Make([](GameObject& object) {
    object.AddComponent<CanvasGroup>();
    auto asking = object.AddComponent<InputPopup>();
    asking->InputField = Ui::Input(object, "Input");
    asking->SubmitButton = Ui::AddButton(object, "Submit");
    return asking;
  });
  // Nothing has been typed yet, so the popup has taken the focus by itself but cannot be
  // submitted.
  EXPECT_TRUE(popup->InputField->IsFocused());
  EXPECT_FALSE(popup->SubmitButton->Interactable());

  const auto option = Make([](GameObject& object) {
    const Ref<Toggle> toggle = Ui::Checkbox(object, "Option");
    toggle->SetIsOn(false);
    auto item = toggle->GetGameObject()->AddComponent<ToggleOptionItem>();
    item->Label = Ui::Label(*toggle->GetGameObject(), "Label");
    return item;
  });
  std::vector<std::int64_t> chosen;
  option->OnChosen = [&](const ToggleOptionItem::Choice& choice) { chosen.push_back(choice.Value); };
  option->Setup({7, "Seven"});
  // The toggle starts off, so three clicks turn it on, off and on again. Only turning it on
  // reports the choice, which gives 7 twice.
  for (int click = 0; click < 3; ++click) ClickOn(option);
  EXPECT_EQ(option->Label->Content(), "Seven");
  EXPECT_THAT(chosen, ElementsAre(7, 7));
}

TEST_F(ModuleViews, ACardCountsLevelsFromOneOnceItIsOwned) {
  const auto card = Copy<UpgradeItemView>();
  card->Show(plate->Market().Id(), UpgradeItemView::OwnLevel, true, true);
  EXPECT_THAT(ShownTexts(card), ElementsAre("Plate", "3", "30/30"));
  // A level passed in is shown one higher, so 3 reads "4". With both flags false the title and the
  // points stay empty, while the object still gets the name "Loader".
  card->Show(loader->Market().Id(), 3, false, false);
  EXPECT_THAT(ShownTexts(card), ElementsAre("", "4", ""));
  EXPECT_EQ(card->Name(), "Loader");
  EXPECT_EQ(card->IconImages[0]->GetComponent<Graphic>()->Color(), card->SlotColours[1]);
  SetPoints(*shield, 4);
  card->Show(shield->Market().Id(), UpgradeItemView::OwnLevel, true, true);
  // The preview's 12 replaces the title and leaves the level and the points as they were.
  card->ShowPreview("gift", 12);
  EXPECT_THAT(ShownTexts(card), ElementsAre("12", "0", "4/30"));
  // A hull is no module, and the card answers it with an exception instead of an empty card.
  EXPECT_THROW(card->Show(hull->Market().Id(), 0, true, true), NullReferenceError);
}

TEST_F(ModuleViews, TheInfoShowsThePointsOfTheNextStep) {
  const auto info = Copy<UpgradeInfoView>();
  SetLevel(*plate, 3);
  info->SetContent(plate);
  EXPECT_THAT(ShownTexts(info), ElementsAre("Plate (Level 4)", "About Plate", "30/40"));
  // The bar shows the same ratio as the text, 30 / 40 = 0.75.
  EXPECT_EQ(info->ProgressBar->FillAmount(), 0.75f);
  EXPECT_THROW(info->Show(*hull), ArgumentError);
}

TEST_F(ModuleViews, TheTooltipComparesOnlyWhatANextLevelChanges) {
  auto textsAt = [&](int level) {
    const auto tooltip = Copy<UpgradeTooltipView>();
    tooltip->Show(UpgradeTooltipContent{"N", "D", level, 5, *plate->LinkedObject()});
    return ShownTexts(tooltip);
  };
  // The range is 10 m plus 2 m for each level, so level 2 has 14 m and the next one 16 m. The
  // weight does not change and appears once.
  EXPECT_THAT(textsAt(2),
              ElementsAre("N", "Level 3", "D", "Level 3", "Level 4", "Range", "14 m", "16 m", "Weight", "7 t"));
  // 5 is also the highest level passed in, so there is nothing to compare and each stat has one
  // value.
  EXPECT_THAT(textsAt(5), ElementsAre("N", "Level 6", "D", "Range", "20 m", "Weight", "7 t"));
  // A level of -1 leaves out the level caption and shows the stats of the lowest level, 10 m.
  EXPECT_THAT(textsAt(-1), ElementsAre("N", "D", "Range", "10 m", "Weight", "7 t"));
  EXPECT_THROW(Copy<UpgradeTooltipView>()->Show("text"), NullReferenceError);
}

TEST_F(ModuleViews, ABarFillsSegmentBySegment) {
  const auto bar = Make([](GameObject& object) { return AddSegmentedBar(object, "Bar"); });
  auto fills = [&](float value) {
    bar->SetValue(value);
    std::vector<float> amounts;
    for (const auto& segment : bar->Segments) amounts.push_back(segment->FillAmount());
    return amounts;
  };
  // Each of the four segments covers 0.25. A value of 0.3 fills the first and leaves 0.05 for the
  // second, and 0.05 / 0.25 is 0.2.
  EXPECT_THAT(fills(0.3f), Pointwise(FloatNear(1e-5f), {1.0f, 0.2f, 0.0f, 0.0f}));
  // A value that is not a number fills the whole bar, while a negative one hides it.
  EXPECT_THAT(fills(NAN), testing::Each(1));
  fills(-1);
  EXPECT_FALSE(IsActive(bar));
}

TEST_F(ModuleViews, TheStatPopupWidensForAChangeAndClosesOnAClick) {
  // Both values of this record are 8, so the popup shows the speed once even when it compares two
  // levels.
  hull->Market().GetComponentOf<ItemDetailsComponent>().Records.push_back({"Speed", 8, 8, 0, 0, "0", "m/s"});
  const auto popup = Make(&StatTooltip::Build);
  popup->Show(hull, 0.5f, 1);
  // The armour runs from 1000 at 0 to 1300 at 1, so 0.5 gives 1000 + 0.5 * 300 = 1150. Two values
  // need the width of 500, one value gets by with 400.
  EXPECT_THAT(ShownTexts(popup), ElementsAre("Armour", "1150 ", "1300 ", "Speed", "8 m/s"));
  EXPECT_EQ(popup->Content->SizeDelta().X, 500);
  EXPECT_EQ(popup->Pointer->LocalScale().Y, -1);
  // Calling Show() on an open popup closes it, so the same call has to be repeated below to open
  // it again.
  popup->Show(hull, 0, 0);
  EXPECT_FALSE(popup->IsOpen());

  popup->Show(hull, 0, 0);
  EXPECT_THAT(ShownTexts(popup), ElementsAre("Armour", "1000 ", "Speed", "8 m/s"));
  EXPECT_EQ(popup->Content->SizeDelta().X, 400);
  // The held case must come first, because the popup has to be still open for the click that
  // closes it.
  for (bool isHeld : {true, false}) {
    popup->KeepOpen = isHeld;
    ClickOn(popup);
    EXPECT_EQ(popup->IsOpen(), isHeld);
  }
}

TEST_F(ModuleViews, APriceIsLockedMissingOrReady) {
  // Returns the caption, whether the button can be pressed and whether the text has the ready
  // colour, joined by bars. A button that the view has switched off gives "hidden" instead.
  auto line = [&]<class View>(const UpgradeRequirement& requirement) {
    const auto button = Make([](GameObject& object) {
      return ShowCostOn<View>(*EntityEvents::AddButton<UpgradeScreenUnlockEvent>(object, "Buy"), "upgradeBuy");
    });
    const auto view = button->template GetComponent<View>();
    view->SetRequirement(requirement);
    if (!button->ActiveSelf()) return std::string("hidden");
    return FormatText("{0}|{1}|{2}", view->MainText->Content(), button->template GetComponent<Button>()->Interactable(),
                      view->MainText->Color() == view->ReadyColour);
  };
  // Holds one requirement and the line expected from each of the two views.
  struct Case {
    UpgradeRequirement Requirement;
    const char *Primary, *Secondary;
  };
  // In the third case 2 points are fewer than the 3 needed, which blocks the first button but not
  // the compact one. In the last case 499 falls one short of the price of 500, so the number turns
  // red although the button can still be pressed, while 50 covers the price of 50.
  for (const Case& c : {Case{{-1, 3, 3, 1, 1, 9, 9}, "hidden", "hidden"},
                        {{6, 3, 0, 0, 0, 9, 9}, "Fully upgraded|True|False", "hidden"},
                        {{1, 2, 3, 1, 1, 9, 9}, "Not enough points|False|False", "Not enough points|True|False"},
                        {{1, 3, 3, 500, 50, 499, 50},
                         "Upgrade for <color=#FF0000>500</color> <sprite=primary>|True|False",
                         "Upgrade for 50 <sprite=secondary>|True|True"}}) {
    // The view type cannot be deduced from the argument, so the call operator has to be named with
    // its template argument.
    EXPECT_EQ(line.operator()<RequirementView>(c.Requirement), c.Primary);
    EXPECT_EQ(line.operator()<RequirementViewCompact>(c.Requirement), c.Secondary);
  }
}

TEST_F(ModuleViews, StatsLoseTheirDetailsInTheSimpleMode) {
  const auto label = Make([](GameObject& object) {
    return StatDisplayModeSystem::BuildSwitch(object), object.GetComponent<StatValueLabel>();
  });
  label->SetText("120 (100 + 20) hp");
  EXPECT_EQ(TextOf("Stat"), "120 (100 + 20) hp");
  // The label starts in the detailed mode, so this click switches the details off and the part in
  // brackets is dropped.
  ClickOn("Details");
  EXPECT_EQ(TextOf("Stat"), "120 hp");
  // Puts a number into the stored setting that the clicks here do not produce. The next click on
  // "Details" must still lead to the detailed mode.
  PlayerPrefs::SetInt(StatDisplayModeSystem::StatDisplayModeKey, 7);
  ClickOn("Details");
  EXPECT_TRUE(label->Detailed);
  ClickOn("Simple");
  EXPECT_FALSE(StatDisplayModeSystem::IsDetailed());
  EXPECT_EQ(Find("Details")->GetComponent<Image>()->Color(), Color::Gray);
}

TEST_F(ModuleViews, AStyleReachesTheMembersBelowItsGroup) {
  // Assigned inside the builder below, so that the checks can reach both pictures afterwards.
  Ref<Image> second, tracking;
  const auto group = Make([&](GameObject& object) {
    auto styles = object.AddComponent<StyleGroup>();
    styles->Styles = {{.ColorA = Color::Red, .IsDefault = true},
                      {.ColorA = Color::Blue, .IsDefault = true},
                      {.ColorB = Color::Black}};
    (second = Ui::Picture(object, "Second"))->GetGameObject()->AddComponent<GraphicStyleMember>()->UseSecondColour =
        true;
    (tracking = Ui::Picture(object, "Tracking"))->GetGameObject()->AddComponent<TrackingStyleMember>();
    return styles;
  });
  // Two styles are marked as default, and the later one wins.
  EXPECT_EQ(tracking->Color(), Color::Blue);
  // This colour is set from outside the group. The tracking member notices that and keeps it when
  // another style is selected.
  tracking->SetColor(Color::Yellow);
  group->SelectStyle(2);
  EXPECT_EQ(second->Color(), Color::Black);
  EXPECT_EQ(tracking->Color(), Color::Yellow);
  // There are three styles, so 2 is the last valid index.
  EXPECT_THROW(group->SelectStyle(3), IndexError);

  // Outside the group the picture is no longer reached, so the reset leaves it black. Once it is
  // moved back it takes the current style by itself.
  second->GetTransform()->SetParent(Canvas->GetTransform());
  group->ResetToDefault();
  EXPECT_EQ(second->Color(), Color::Black);
  second->GetTransform()->SetParent(group->GetTransform());
  // The default style sets no ColorB here, so green is the value that a style has from the start.
  EXPECT_EQ(second->Color(), Color::Green);
}

TEST_F(ModuleViews, TheStatsPanelShowsOneSubPanelAtATime) {
  const auto panel = StatsPanel();
  panel->ShowChart(3, 9.5, 2, "EUR");
  // A count of 0 shows no number at all, while 4 reads "x4".
  panel->ShowList("Title", "Sub", {{0, "", "One"}, {4, "", "Two", "new"}});
  EXPECT_THAT(ShownTexts(panel),
              ElementsAre("Title", "Sub", "One", "Two", "x4", "new", "2 in stock", "3 for 9.50 EUR"));
  panel->ShowExtra();
  panel->HideExtra();
  // The extra part comes back after HideExtra(), but no longer once the back button has been
  // shown.
  panel->RestoreExtra();
  EXPECT_TRUE(Shows("Made/Extra"));
  panel->ShowBackButton();
  panel->RestoreExtra();
  EXPECT_FALSE(Shows("Made/Extra"));
  Run(0.05f);
  // "Done" ends the display, and the panel falls back to its texts for an empty selection.
  ClickOn("Done");
  EXPECT_THAT(ShownTexts(panel), ElementsAre("Nothing selected", "", "Choose an entry to see its details"));
}

TEST_F(ModuleViews, TheStatsPanelListsRewardsItemsAndOffers) {
  const auto panel = StatsPanel();
  IEntity& entry = Entity("Bundle");
  auto& bundle = entry.AddComponentOf<RewardBundleComponent>();
  // No item has the id 404, so the list leaves it out and goes on with the amount.
  bundle.Items = {{plate->Market().Id(), 2}, {404, 1}};
  bundle.Amount = 50;
  Engine().ScheduleEventOfType<RowSelectedEvent>(entry);
  EXPECT_THAT(ShownTexts(panel), ElementsAre("Your rewards", "", "Plate", "x2", "gold", "x50", "Back"));

  // The reward component and the flag together turn the loader's line into "Active weapon slot"
  // instead of its name.
  loader->Market().AddComponentOf<SlotRewardComponent>().IsForWeapon = true;
  loader->Market().AddComponentOf<SlotFlagComponent>().Flag = true;
  entry.AddComponentOf<EntityListComponent>([&](auto& list) {
    // The player's entity is not an item and gets no line. The entry is still selected, so the new
    // list replaces the rewards without another RowSelectedEvent.
    list.Entities = {plate->MarketEntity(), user.Share(), loader->MarketEntity()};
  });
  EXPECT_THAT(ShownTexts(panel), ElementsAre("New items", "", "Plate", "Active weapon slot"));

  IEntity& offer = Entity("Offer");
  offer.AddComponentOf<PurchasableEntryComponent>().ItemId = hull->Market().Id();
  hull->Market().AddComponentOf<SecondaryPriceComponent>().Price = 25;
  Engine().ScheduleEventOfType<RowSelectedEvent>(offer);
  // The second text also reads "Hull" for the shield in the next test. The item's own name is the
  // third.
  EXPECT_THAT(ShownTexts(panel), ElementsAre("For sale", "Hull", "Hull", "25 <sprite=secondary>"));
}

TEST_F(ModuleViews, AnEntryIsBoughtByItsPriceAndThenOfferedAgain) {
  const auto panel = StatsPanel();
  // The dialog must exist in the menu before the purchase starts, since it is looked up with
  // Find() below.
  Ui::Child(*Menu->GetGameObject(), "Purchase", &BuildItemPurchaseDialog);
  IEntity& offer = Entity("Offer");
  offer.AddComponentOf<PurchasableEntryComponent>().ItemId = shield->Market().Id();
  shield->Market().AddComponentOf<SecondaryPriceComponent>().Price = 25;
  CurrentUser::SetEntity(user.Share());
  Engine().ScheduleEventOfType<RowSelectedEvent>(offer);
  Run(0.05f);
  ClickOn(panel->CountPanel);

  const auto dialog = ItemPurchaseDialog::Find();
  ASSERT_TRUE(IsActive(dialog));
  EXPECT_EQ(dialog->SecondaryPriceText->Content(), "25");
  // Confirming only sends the event. The panel keeps offering the item until it is owned.
  dialog->ConfirmSecondary();
  EXPECT_EQ(Count("PurchaseItemSecondaryEvent"), 1);
  EXPECT_FALSE(IsActive(panel->EntityPanel)) << "not before the server has answered";
  // Stands in for the server's answer by making the shield an owned item at level 0.
  Own(*shield, 0);
  Run(2);
  EXPECT_EQ(panel->EntityPanel->Id, shield->Market().Id());
  EXPECT_FALSE(IsActive(panel->CountPanel));
  // Closing the received item leads back to the entry, which is for sale again at the same price.
  ClickOn("Entry/Seen");
  EXPECT_THAT(ShownTexts(panel), ElementsAre("For sale", "Hull", "Shield", "25 <sprite=secondary>"));
}

}  // namespace
