/*
 * Shares one payment method and three offers whenever the account is shared. The components are
 * built from their names and text values, and the desk keeps no state of its own.
 */
#include "app/practice/named_components.h"
#include "app/practice/practice_desk.h"

namespace game {
namespace {

/// Offers, and ways to pay for them.
class StoreDesk : public PracticeDesk {
 public:
  using PracticeDesk::PracticeDesk;

  void ShareAccount() override {
    Player.Share(400, "payment method", NamedComponents().Add("PaymentMethodInfo", {"practice"}).List);
    const char* prices[] = {"0.99", "4.99", "9.99"};
    const char* amounts[] = {"100", "600", "1300"};
    const char* bonuses[] = {"0", "50", "200"};
    // The three arrays run in parallel. The offer with id 411 costs 4.99 EUR and has the amount
    // 600 with a bonus of 50.
    for (int i = 0; i < 3; ++i) {
      NamedComponents offer;
      offer.Add("OfferPrice", {"EUR", prices[i]}).Add("OfferMultipliers").Add("OfferAmount", {amounts[i], bonuses[i]});
      Player.Share(410 + i, "offer", offer.Add("OfferDescription").List);
    }
  }
};
PRACTICE_DESK(5, StoreDesk);

}  // namespace
}  // namespace game
