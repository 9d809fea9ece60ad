/*
 * Plays through the upgrade screen as a player would: it opens the screen for the hull or the gun,
 * clicks modules, slots and buttons, and reads the shown texts and the requests sent. Where an
 * answer from the server matters, the test plays it with helpers such as Mount, Own or SetLevel
 * and checks that the screen follows. Showing the hull selects Slot3, so the mount button speaks
 * of slot 4 until another slot is clicked. The expected stats and prices come from the tables of
 * the fixture.
 */
#include "menus/upgrades/screen/upgrade_screen.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_view_model.h"
#include "menus/upgrades/currency_icons.h"
#include "menus/upgrades/level_captions.h"
#include "menus/upgrades/module_world.h"
#include "menus/upgrades/screen/slot_view_binding.h"
#include "menus/upgrades/screen/upgrade_progress_view.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "menus/upgrades/upgrade_fractions.h"
#include "menus/upgrades/upgrade_purchase.h"
#include "menus/upgrades/window/upgrade_window.h"
#include "model/items/item_events.h"
#include "ui/building/control_look.h"
#include "ui/buttons/toggle_events.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/screen_state.h"
#include "ui/tooltips/tooltip_prefab.h"

using namespace game;
using namespace test;
using testing::ElementsAre;

namespace {

using testing::IsEmpty;

// Installs the systems of the screen and builds its panels. Only the screen itself is kept; tests
// reach the other parts by their paths in the tree.
class ModuleScreen : public ModuleTest {
 protected:
  ModuleScreen()
      : ModuleTest({"UpgradeScreenSystem", "UpgradeProgressViewSystem", "UpgradeSlotCompareSystem",
                    "UpgradeNoticeSystem", "UpgradeStatSystem", "UpgradeSpawnSystem", "UpgradeSignalSystem",
                    "SlotViewBindingSystem"}) {
    screen = Make(&UpgradeScreen::Build);
    Make(&UpgradeDetailsPanel::Build);
    Make(&UpgradeDialogHolder::Build);
    Make(&BuildTooltip);
  }

  // SetItem is handed over while the screen is inactive and takes effect when it opens again. Each
  // call therefore goes through a complete closing and opening, unlike a direct SetItem.
  void Show(const std::shared_ptr<ItemModelAccessors>& item) {
    screen->GetGameObject()->SetActive(false);
    screen->DeferredAction = [this, item] { screen->SetItem(item); };
    screen->GetGameObject()->SetActive(true);
    Run(0.05f);
  }
  // The view sits on the owned entity if there is one, otherwise on the market entity. It must
  // exist already.
  static Ref<UpgradeProgressView> View(const UpgradableItem& item) {
    return Ref<UpgradeProgressView>(&item->OwnedOrMarket().GetComponentOf<UpgradeProgressView>());
  }
  std::vector<std::string> Buttons() { return ShownTexts(Find("Details/Buttons")); }
  int Notice(const char* side) { return Find(FormatText("{0}/Notice", side))->GetComponent<TwoModeCaption>()->Mode; }

  Ref<UpgradeScreen> screen;
};

TEST_F(ModuleScreen, TheScreenShowsTheModulesOfItsItemAndSelectsTheFirstThatFits) {
  Show(hull);
  // An owned module shows its stored level plus one, any other shows 0. Plate is at level 2, so
  // its next step needs 10 * (2 + 1) = 30 points.
  EXPECT_THAT(ShownTexts(View(plate)), ElementsAre("Plate", "Level", "3", "Points: 30 / 30", "Enough to upgrade it"));
  EXPECT_THAT(ShownTexts(View(shield)), ElementsAre("Shield", "Level", "0", "Points: 30 / 30", "Enough to unlock it"));
  EXPECT_FALSE(IsActive(View(loader)));
  EXPECT_EQ(screen->FindViewById(loader->Market().Id()), View(loader));
  EXPECT_THAT(ShownTexts(Find("Details/Levels")), ElementsAre("Level 3", "Level 4"));
  // Plate is worth 4 of 30 in the hull's span from 1000 to 1300: 1000 + 300 * 4 / 30 = 1040. At
  // the next level it is worth 6, which gives 1060.
  EXPECT_THAT(ShownTexts(Find("Details/Stats")),
              ElementsAre("Armour", "1040 ", "→", "1060 ", "Range", "14 m", "→", "16 m", "Weight", "7 t"));

  // Slot5 selects Shield, which has grade 1, and passes over Plate, which has grade 0. Button
  // texts count the slots from 1, hence slot 6.
  ClickOn("Hull/Slot5");
  EXPECT_EQ(TextOf("Details/Name"), "Shield");
  EXPECT_THAT(ShownTexts(Find("Details/Stats")), testing::Not(testing::Contains("→")))
      << "a module that is not owned has no next level";
  EXPECT_THAT(screen->CaptionText->Content(), testing::HasSubstr("active module"));
  EXPECT_THAT(Buttons(), ElementsAre("Put into slot 6", "Unlock"));
  EXPECT_FALSE(screen->MountButton->GetComponent<Button>()->Interactable());

  ClickOn("Hull/Slot3");
  // The record changes in place; removing the marker and adding it again makes the screen read the
  // hull anew. Plate still adds 300 * 4 / 30 = 40.
  hull->Market().GetComponentOf<ItemDetailsComponent>().Records[0] = {"Armour", 2000, 2300};
  hull->Owned().RemoveComponentOf<FlaggedMarker>();
  hull->Owned().AddComponentOf<FlaggedMarker>();
  EXPECT_THAT(ShownTexts(Find("Details/Stats")), testing::Contains("2040 "))
      << "the stat starts at the value of the new hull";

  screen->SetItem(gun);
  Run(0.05f);
  EXPECT_EQ(TextOf("Details/Name"), "Loader");
  EXPECT_FALSE(plate->Owned().HasComponentOf<ToggleOnComponent>()) << "only one module is selected";
  screen->GetGameObject()->SetActive(false);
  EXPECT_THAT(IEngine::Select<NodeWith<ToggleOnComponent>>(), testing::Property(&EntitySet::empty, true));
  EXPECT_FALSE(plate->Owned().HasComponentOf<UpgradeProgressView>());
}

TEST_F(ModuleScreen, AViewFollowsItsModuleFromTheMarketToTheLastLevel) {
  SetPoints(*shield, 29);
  Show(hull);
  const auto view = View(shield);
  EXPECT_EQ(view->GetComponent<CanvasGroup>()->Alpha, 0.3f);
  // The same view object moves from the market entity to the owned one. The 29 points remain and
  // now stand against the 10 of the first step.
  Own(*shield, 0);
  EXPECT_EQ(View(shield), view);
  EXPECT_FALSE(shield->Market().HasComponentOf<UpgradeProgressView>());
  EXPECT_THAT(ShownTexts(view), ElementsAre("Shield", "Level", "1", "Points: 29 / 10", "Enough to upgrade it"));
  ClickOn(view);
  SetLevel(*shield, 5);
  EXPECT_THAT(ShownTexts(view), ElementsAre("Shield", "Level", "6"));
  EXPECT_THAT(Buttons(), ElementsAre("Put into slot 4", "Fully upgraded"));
  // A slot number beyond the places on the screen falls back to the last place.
  EXPECT_EQ(View(AddModule("Far", 0, 0, 9))->GetTransform()->Parent(), screen->Slots.back()->GetTransform());
}

TEST_F(ModuleScreen, AViewIsRemovedWithItsModule) {
  Show(hull);
  const auto view = View(plate);
  // The model has to let go of the owned entity, so that OwnedOrMarket turns to the market entity.
  // The local pointer holds the entity for the deletion.
  const auto owned = std::exchange(plate->OwnedItem, nullptr);
  Engine().DeleteEntity(*owned);
  Run(0.05f);
  EXPECT_FALSE(view);
  EXPECT_THAT(ShownTexts(View(plate)), ElementsAre("Plate", "Level", "0", "Points: 30 / 30", "Enough to unlock it"));
  EXPECT_TRUE(Shows("Buttons/Unlock")) << "the module from the market is selected, too";
  ItemWithdrawnEvent withdrawn;
  withdrawn.Item = plate;
  ClickOn(View(plate));
  EXPECT_EQ(TextOf("Details/Name"), "Plate");
  plate->Market().ScheduleEvent(withdrawn);
  EXPECT_FALSE(plate->Market().HasComponentOf<UpgradeProgressView>());
  EXPECT_THAT(ShownTexts(Find("Module")), IsEmpty()) << "the details of the module disappear, too";
}

TEST_F(ModuleScreen, AModuleIsMountedIntoTheSelectedSlotAndReplacesAnotherInThePreview) {
  const UpgradableItem spikes = AddModule("Spikes", 0, 0, 1);
  Own(*spikes, 0);
  Show(hull);
  ClickOn("Buttons/Mount");
  // Plays the server's answer, after which the same button asks to unmount.
  Mount(*plate, 3);
  ClickOn("Buttons/Mount");
  EXPECT_THAT(Requests(), ElementsAre("SlotMountEvent, own Plate, Slot3", "SlotUnmountEvent, own Plate, Slot3"));
  const auto firstSegment = Find("Hull/Total")->GetComponent<KindUpgradeView>()->Bar->Segments[0];
  // Plate is worth 4 of 30, and the first segment fills to four times that share.
  EXPECT_NEAR(firstSegment->FillAmount(), 4 * 4 / 30.0f, 1e-5f);

  StatPreviewRequest preview;
  spikes->Owned().ScheduleEvent(preview);
  // The answer is written into the event. Spikes (row 1, level 0) is worth 5 and would replace
  // Plate in the selected Slot3: 1000 + 300 * 5 / 30 = 1050. In the empty Slot4 both count, 4 + 5
  // = 9, which gives 1090.
  EXPECT_EQ(preview.CurrentText + " " + preview.NextText, "1050 1060");
  ClickOn("Hull/Slot4");
  spikes->Owned().ScheduleEvent(preview);
  EXPECT_EQ(preview.CurrentText + " " + preview.NextText, "1090 1100");
  EXPECT_EQ(preview.Minimum, 900);
  Mount(*spikes, 4);
  ClickOn("Hull/Slot3");
  spikes->Owned().ScheduleEvent(preview);
  EXPECT_EQ(preview.CurrentText + " " + preview.NextText, "1090 1100")
      << "a module that is in a slot replaces no other module";
  Unmount(*spikes);

  for (bool isOpen : {true, false}) {
    ClickOn("Hull/Total");
    EXPECT_EQ(screen->StatPanel->IsOpen(), isOpen);
  }
  ClickOn("Hull/Slot3");
  Unmount(*plate);
  EXPECT_EQ(firstSegment->FillAmount(), 0);
  EXPECT_EQ(TextOf("Buttons/Mount"), "Put into slot 4");
}

TEST_F(ModuleScreen, ModuleFitsIntoASlotThatArrivesLate) {
  // This must be a copy, because the component is removed next.
  const SlotComponent place = slots[3]->GetComponentOf<SlotComponent>();
  slots[3]->RemoveComponentOf<SlotComponent>();
  Show(hull);
  slots[3]->AddComponentOf<SlotComponent>([&](auto& slot) { slot = place; });
  Run(0.05f);
  ClickOn(View(plate));
  ClickOn("Buttons/Mount");
  EXPECT_THAT(Requests(), ElementsAre("SlotMountEvent, own Plate, Slot3"));
}

TEST_F(ModuleScreen, SlotWaitsForTheServerNoLongerThanTheButton) {
  Show(hull);
  for (int i = 0; i < 2; ++i) {
    ClickOn("Buttons/Mount");
    EXPECT_TRUE(slots[3]->HasComponentOf<MarkedComponent>());
    // No answer comes, and the run outlasts the wait. The second round shows that the button works
    // again as well.
    Run(11);
    EXPECT_FALSE(slots[3]->HasComponentOf<MarkedComponent>());
  }
  EXPECT_EQ(Requests().size(), 2u);
}

TEST_F(ModuleScreen, AModuleCountsOnceAndTheReplacedModuleDoesNotCount) {
  const UpgradableItem spikes = AddModule("Spikes", 0, 0, 1);
  Own(*spikes, 1);
  Mount(*plate, 3);
  Mount(*loader, 0);
  struct Case {
    IEntity *Target, *Replaced;
    std::vector<float> Worths;  // out of 30: the plate adds 4, the loader 5, the spikes 6
  };
  IEntity *const ownPlate = &plate->Owned(), *const ownSpikes = &spikes->Owned();
  // The first two numbers are hull and gun without the target and the replaced module; the last
  // two add the target. Spikes in place of Plate takes the hull from 0 to 6. Plate as both target
  // and replaced module still counts once, from 0 to 4.
  for (const Case& c : {Case{nullptr, nullptr, {4, 5, 4, 5}},
                        {ownSpikes, nullptr, {4, 5, 10, 5}},
                        {ownSpikes, ownPlate, {0, 5, 6, 5}},
                        {ownPlate, ownPlate, {0, 5, 4, 5}},
                        {&loader->Owned(), nullptr, {4, 0, 4, 5}}}) {
    const auto [a, b, x, y] = ModulePartition(c.Target, c.Replaced).Fractions(Lobby->GetComponentOf<SlotLevelTable>());
    EXPECT_THAT((std::vector{30 * a, 30 * b, 30 * x, 30 * y}), testing::Pointwise(testing::FloatNear(1e-4f), c.Worths));
  }
}

TEST_F(ModuleScreen, TheBalanceMustBeGreaterThanThePrice) {
  Show(hull);
  // One more than Plate's step from level 2 costs, which is 300 coins or 30 gems.
  SetBalances(301, 31);
  for (const char* button : {"Details/Buttons/Primary", "Details/Buttons/Secondary", "Hull/Slot5", "Buttons/Unlock"}) {
    ClickOn(button);
    if (Shows("Confirm")) ClickOn("Confirm");
    Run(LevelRequestComponent::Patience);  // the server does not answer
  }
  EXPECT_THAT(Requests(), ElementsAre("UpgradePrimaryRequestEvent, own Plate", "ItemRequestEvent, own Plate",
                                      "MarketItemRequestEvent, Shield, User"));
  ClickOn("Hull/Slot3");
  // Balances equal to the price are not enough: the gems lead to the shortfall event, and the
  // click for coins sends no request.
  SetBalances(300, 30);
  ClickOn("Details/Buttons/Secondary");
  ClickOn("Details/Buttons/Primary");
  EXPECT_THAT(Requests(), ElementsAre("SecondaryShortfallEvent, User"));
  EXPECT_EQ(Menu->State(), ScreenState::Store);
}

TEST_F(ModuleScreen, AModuleWithoutEnoughPointsOffersTheCrates) {
  SetPoints(*plate, 29);
  Show(hull);
  EXPECT_THAT(Buttons(), ElementsAre("Put into slot 4", "Not enough points", "Go to the crates"));
}

TEST_F(ModuleScreen, ARemovedModuleIsNotUpgraded) {
  Show(hull);
  SetBalances(301, 31);
  ClickOn("Details/Buttons/Primary");
  // The module disappears while the question is still open, so Confirm comes too late.
  const auto owned = std::exchange(plate->OwnedItem, nullptr);
  Engine().DeleteEntity(*owned);
  ClickOn("Confirm");
  EXPECT_THAT(Requests(), IsEmpty());
}

TEST_F(ModuleScreen, AStatWithTooFewValuesIsLeftOut) {
  auto& stats = plate->LinkedObjectEntity->GetComponentOf<ItemStatsComponent>().Stats;
  // Three values cannot cover the levels 0 to 5. The stat goes in front, so the rows after it have
  // to be shown as if it were not there.
  stats.insert(stats.begin(), {.Label = "Short", .Values = {1, 2, 3}});
  Show(hull);
  EXPECT_THAT(ShownTexts(Find("Details/Stats")),
              ElementsAre("Armour", "1040 ", "→", "1060 ", "Range", "14 m", "→", "16 m", "Weight", "7 t"));
}

TEST_F(ModuleScreen, ASlotShowsTheIconOfItsPrice) {
  Show(hull);
  slots[4]->AddComponentOf<SlotFlagComponent>();
  IEntity& price = Entity("Price");
  for (IEntity* member : {slots[4], &price}) member->JoinGroup<SlotPriceGroupComponent>(price.Id());
  price.AddComponentOf<SlotPriceComponent>([](auto& asked) { asked.SpriteKey = "gem"; });
  // Refers to the field of the view, so the second check reads the state after the price is gone.
  const auto& icon = screen->GetComponent<CurrencyIconTable>()->Lookup(4)->Icon;
  EXPECT_EQ(icon->Key, "gem");
  price.RemoveComponentOf<SlotPriceComponent>();
  EXPECT_EQ(icon->Key, "") << "a slot without a price has no icon";
}

TEST_F(ModuleScreen, SlotFollowsItsLockWhileTheScreenIsOpen) {
  Show(hull);
  // The run gives the screen time to notice the lock. Slot 2 belongs to the gun, yet it is
  // followed while the hull is shown.
  const auto isLocked = [&] {
    Run(0.1f);
    return screen->SlotAt(2)->GetComponent<ControlLook>()->IsLocked;
  };
  EXPECT_FALSE(isLocked());
  slots[2]->AddComponentOf<SlotLockComponent>();
  EXPECT_TRUE(isLocked());
  slots[2]->RemoveComponentOf<SlotLockComponent>();
  EXPECT_FALSE(isLocked());
}

TEST_F(ModuleScreen, ANoticeStaysUntilThePlayerHasSelectedTheModule) {
  SetPoints(*loader, 0);
  loader->Market().GetComponentOf<UpgradeLevelsComponent>().Levels[0].Requirement = 0;
  Show(gun);
  EXPECT_EQ(Notice("Weapon"), TwoModeCaption::Hidden);
  // Shield can be unlocked and Plate upgraded, and the unlocking takes precedence. Once Shield has
  // been selected, Plate's upgrade remains.
  EXPECT_EQ(Notice("Hull"), TwoModeCaption::CanObtain);
  Engine().ScheduleEventOfType<RowSelectedEvent>(shield->Market());
  EXPECT_EQ(Notice("Hull"), TwoModeCaption::CanUpgrade);
  Show(hull);
  EXPECT_EQ(Notice("Hull"), TwoModeCaption::Hidden);
  Show(gun);
  SetPoints(*plate, 40);
  // Plate was selected at level 2. At level 3 its next step needs 40 points, which it has, so the
  // notice returns. The level is set without its own event; LobbyReadyEvent brings the refresh.
  plate->Owned().GetComponentOf<ItemLevelComponent>().Level = 3;
  Engine().ScheduleEventOfType<LobbyReadyEvent>(user);
  EXPECT_EQ(TextOf("Hull/Notice"), "! A module can be upgraded");
}

TEST_F(ModuleScreen, HoveringOverAModuleOrItsSlotShowsTheStats) {
  Mount(*plate, 3);
  Show(hull);
  auto hover = [&](const Ref<Object>& target) {
    MoveTo(target);
    Run(0.5f);
    return ShownTexts(TooltipPresenter::Instance()->View);
  };
  EXPECT_THAT(hover(View(shield)), testing::Contains("About Shield"));
  // A slot with a module shows the tooltip of that module, an empty one shows a hint.
  EXPECT_THAT(hover(Find("Hull/Slot3")), testing::Contains("About Plate"));
  EXPECT_THAT(hover(Find("Hull/Slot4")), ElementsAre("Choose this slot, then a module for it"));
}

}  // namespace
