/*
 * Types amounts into the currency exchange form, confirms them and checks what is sent. The user's
 * balance and rate are components, and the form writes the matching amount into its other field.
 * Confirming hands over to a separate panel, which is built first because the form needs it.
 */
#include "menus/store/currency_exchange.h"

#include "menus/store/store_test.h"
#include "model/items/item_events.h"
#include "model/items/purchase_events.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state.h"

using namespace game;
using testing::ElementsAre;

namespace {

class Exchange : public test::StoreTest {};

}  // namespace

TEST_F(Exchange, TheExchangeNeedsBothAmountsAndTheBalance) {
  Give<SecondaryBalanceComponent>(User, 3);
  Give<CurrencyRateComponent>(User, 100);
  const auto confirmation = Add(&ConfirmSpendPanel::Build);
  const auto form = Add([&](GameObject& screen) { return CurrencyExchangePanel::Build(screen, confirmation); });
  // The panel was built before the form, so it has to be moved in front to be reached.
  confirmation->GetTransform()->Parent()->SetAsLastSibling();
  // At a rate of 100 and a balance of 3, spending 4 lacks 1. Receiving 250 costs 2, rounded down,
  // while 50 would cost 0 and is refused. Characters other than digits are dropped, so "x1y"
  // counts as 1.
  const std::tuple<const char*, const char*, const char*, const char*> cases[] = {
      {"Spend", "4", "4 400", "Not enough gems: you lack 1."},
      {"Receive", "250", "2 250", ""},
      {"Receive", "50", "0 50", "This is too little to exchange"},
      {"Spend", "x1y", "1 100", ""},
      {"Spend", "3", "3 300", ""}};
  for (const auto& [input, text, both, obstacle] : cases) {
    Enter(FormatText("Form/{0}", input), text);
    EXPECT_EQ(TextOf("Form/Spend") + " " + TextOf("Form/Receive"), both);
    EXPECT_EQ(TextOf("Form/Obstacle"), obstacle);
    EXPECT_EQ(CanPress("Form/Confirm"), std::string_view(obstacle).empty()) << both;
  }
  Click("Form/Confirm");
  EXPECT_EQ(TextOf("Count/Text") + " " + TextOf("Price/Text"), "3 300");
  TakeSent();
  platform::Click(Shown("ConfirmSpend/Confirm"), 0, 2);
  World.Run(0.1f);
  EXPECT_THAT(TakeNames(), ElementsAre("SpendConfirmedEvent"));
  EXPECT_EQ(Last<SpendConfirmedEvent>().Count, 3);
  EXPECT_EQ(TextOf("Form/Obstacle"), "Your last payment is still under way.");
  // A new amount does not lift the block. That takes the balance change sent below, which shows
  // that the payment has arrived.
  Enter("Form/Spend", "2");
  EXPECT_FALSE(CanPress("Form/Confirm"));
  Send<BalanceChangedEvent>(User);
  World.Run(0.4f);
  EXPECT_EQ(TextOf("Form/Obstacle"), "");
  Click("Form/Confirm");
  Shown("Form")->SetActive(false);
  World.Run(0.1f);
  EXPECT_FALSE(Shown("ConfirmSpend") || BackOverride::IsTaken()) << "the confirmation closes with its page";
  form->GetGameObject()->SetActive(true);

  // A shortfall of 101 needs 2 units at a rate of 100, so the form is filled in for 200.
  Send<CurrencyShortfallEvent>(User, 101);
  EXPECT_EQ(World.Menu->State(), ScreenState::Store);
  EXPECT_EQ(TextOf("Form/Receive"), "200") << "100 would not be enough";
}

TEST_F(Exchange, ANewRateChangesTheAmountAndClosesTheConfirmation) {
  Give<SecondaryBalanceComponent>(User, 3);
  Give<CurrencyRateComponent>(User, 100);
  const auto confirmation = Add(&ConfirmSpendPanel::Build);
  Add([&](GameObject& screen) { return CurrencyExchangePanel::Build(screen, confirmation); });
  confirmation->GetTransform()->Parent()->SetAsLastSibling();
  Enter("Form/Spend", "3");
  Click("Form/Confirm");
  ASSERT_EQ(TextOf("Price/Text"), "300");

  // The rate is taken away and added anew here, and replaced in place further down. Both ways must
  // recalculate: 3 times 50 is 150, 3 times 200 is 600.
  User.RemoveComponentOf<CurrencyRateComponent>();
  Give<CurrencyRateComponent>(User, 50);
  World.Run(0.1f);
  EXPECT_EQ(TextOf("Form/Receive"), "150");
  // The open confirmation still named the old price of 300, so it must not remain.
  EXPECT_FALSE(Shown("ConfirmSpend") || BackOverride::IsTaken());

  auto raised = std::make_shared<CurrencyRateComponent>();
  raised->Rate = 200;
  User.ReplaceComponent(raised);
  EXPECT_EQ(TextOf("Form/Receive"), "600") << "the server can also replace the rate";
}
