#include "menus/store/offers/offer_notice.h"

#include "menus/store/store_test.h"

using namespace game;
using testing::ElementsAre;

namespace {

class OfferNotice : public test::StoreTest {};

}  // namespace

TEST_F(OfferNotice, ANoticeWorksBeforeAnyPurchaseAndRunsOneOfItsActions) {
  const auto notice = Add(&OfferNoticePopup::Build);
  IEntity& offer = Offer(2, 10);
  std::string chosen;
  notice->Show(
      offer, [&] { chosen += "first"; }, [&] { chosen += "second"; });
  EXPECT_THAT(TakeSent().at(0).Targets, ElementsAre(User.Id(), offer.Id()));
  Send<OfferAmountEvent>(User, 1200);
  EXPECT_EQ(TextOf("OfferNotice/Offer") + ", " + TextOf("OfferNotice/Amount"), "10 ◆ for 2 EUR, You get 1,200 gems");
  Back();
  Back();
  EXPECT_EQ(chosen, "first");
}
