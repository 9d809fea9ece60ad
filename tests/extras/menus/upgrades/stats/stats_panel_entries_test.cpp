/*
 * Checks what the stats panel shows when a reward bundle or a purchasable entry is selected.
 * RowSelectedEvent fills the panel; a click on its price opens the purchase dialog, and confirming
 * there sends the purchase event. The item is shown as owned only after ownership arrives, and
 * closing that view returns to the current offer.
 */
#include "extras/menus/upgrades/stats/stats_panel_entries.h"

#include "menus/items/item_purchase_dialog.h"
#include "menus/upgrades/module_world.h"
#include "menus/upgrades/stats/item_stats_panel.h"
#include "ui/lists/selection_events.h"

using namespace game;
using namespace test;

using testing::ElementsAre;

namespace {

class StatsPanelEntries : public ModuleTest {
 protected:
  StatsPanelEntries() : ModuleTest({"RewardBundleSystem", "PurchasableEntrySystem"}) {}

  Ref<ItemStatsPanel> StatsPanel() {
    return Make([](GameObject& object) { return Ui::OwnEntity(object), ItemStatsPanel::Build(object); });
  }
};

TEST_F(StatsPanelEntries, TheStatsPanelListsRewardsAndOffers) {
  const auto panel = StatsPanel();
  IEntity& entry = Entity("Bundle");
  auto& bundle = entry.AddComponentOf<RewardBundleComponent>();
  // No item has the id 404, so the reward is left out and does not stop the others from being
  // listed.
  bundle.Items = {{plate->Market().Id(), 2}, {404, 1}};
  bundle.Amount = 50;
  Engine().ScheduleEventOfType<RowSelectedEvent>(entry);
  EXPECT_THAT(ShownTexts(panel), ElementsAre("Your rewards", "", "Plate", "x2", "gems", "x50", "Back"));
  // The amount is larger than a 32-bit signed integer can hold, so the text stops at 2147483647
  // instead of wrapping to a negative number.
  bundle.Amount = 3'000'000'000;
  Engine().ScheduleEventOfType<RowSelectedEvent>(entry);
  EXPECT_THAT(ShownTexts(panel), testing::Contains("x2147483647"));

  IEntity& offer = Entity("Offer");
  offer.AddComponentOf<PurchasableEntryComponent>().ItemId = shield->Market().Id();
  shield->Market().AddComponentOf<SecondaryPriceComponent>().Price = 25;
  Engine().ScheduleEventOfType<RowSelectedEvent>(offer);
  EXPECT_THAT(ShownTexts(panel), ElementsAre("For sale", "Hull", "Shield", "25 gems"));
}

TEST_F(StatsPanelEntries, AnEntryIsBoughtByItsPriceAndThenOfferedAgain) {
  const auto panel = StatsPanel();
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
  dialog->ConfirmSecondary();
  EXPECT_EQ(Count("PurchaseItemSecondaryEvent"), 1);
  EXPECT_FALSE(IsActive(panel->EntityPanel)) << "not before the server has answered";
  // Ownership stands in for the server's answer. From here on the entity panel may show the bought
  // shield, and the price button goes away.
  Own(*shield, 0);
  shield->Owned().AddComponentOf<CountableMarker>();
  Run(2);
  EXPECT_EQ(panel->EntityPanel->Id, shield->Market().Id());
  EXPECT_FALSE(IsActive(panel->CountPanel));
  ClickOn("Entry/Seen");
  EXPECT_THAT(ShownTexts(panel), ElementsAre("For sale", "Hull", "Shield", "25 gems"));

  ClickOn(panel->CountPanel);
  dialog->ConfirmSecondary();
  // The offer switches to the plate while the purchase of the shield is still pending. After the
  // shield has been shown, the panel must return to the plate, and it shows no price although one
  // is set.
  offer.GetComponentOf<PurchasableEntryComponent>().ItemId = plate->Market().Id();
  plate->Market().AddComponentOf<SecondaryPriceComponent>().Price = 90;
  Engine().ScheduleEventOfType<RowSelectedEvent>(offer);
  Own(*shield, 0);
  Run(2);
  ClickOn("Entry/Seen");
  EXPECT_THAT(ShownTexts(panel), ElementsAre("For sale", "Hull", "Plate")) << "the player already owns the plate";
}

}  // namespace
