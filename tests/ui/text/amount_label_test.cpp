
/*
 * Checks how a price is written and coloured against the user's balance, and that a balance change
 * recolours it through the refresh system.
 */
#include "menus/navigation/navigation_world.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/prices.h"

namespace game {
namespace {

class AmountLabels : public testing::Test, protected NavigationWorld {
 protected:
  AmountLabels() : NavigationWorld({"AmountLabelRefreshSystem"}) {}
};

TEST_F(AmountLabels, APriceIsRedIfTheUserCannotPay) {
  SetText("priceUsual", "instead of {0}");
  Give(User, Of<PrimaryBalanceComponent>(500), Of<SecondaryBalanceComponent>(10));
  auto label = Make<AmountLabel>([](auto&, GameObject& object) { object.AddComponent<Text>(); });
  // The balances are 500 and 10, so a price of 500 can just be paid and 11 cannot. Without a
  // currency even 0 counts as unaffordable. The old price is added when it is above the new one,
  // as with 800 over 500, but not for 500 under 1,800.
  const struct {
    AmountLabel::Currencies Currency;
    int Total, Amount;
    const char* Text;
    Color Colour;
  } cases[] = {{AmountLabel::Primary, 800, 500, "500 <size=14>instead of 800</size>", UiSurface::Text},
               {AmountLabel::Secondary, 0, 11, "11", UiSurface::Foe},
               {AmountLabel::NoCurrency, 0, 0, "0", UiSurface::Foe},
               {AmountLabel::Primary, 500, 1800, "1,800", UiSurface::Foe}};
  for (auto [currency, total, amount, text, colour] : cases) {
    label->CompareWith(currency);
    label->Set(total, amount);
    EXPECT_EQ(label->Text->Content(), text);
    EXPECT_EQ(label->Text->Color(), colour) << text;
  }
  // The balance now equals the last price, and the event makes the label compare again without
  // another Set.
  User.GetComponentOf<PrimaryBalanceComponent>().Amount = 1800;
  Send(BalanceChangedEvent(), User);
  EXPECT_EQ(label->Text->Color(), UiSurface::Text);
}

}  // namespace
}  // namespace game
