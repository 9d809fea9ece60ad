/*
 * Drives the notice about an offer, either by calling Show on the popup or through a slot on the
 * home screen, which opens it for entities with OfferNoticeComponent. The slot holds a notice back
 * while a purchase, another window or a tutorial is in the way, and the tests let the world run to
 * give it the chance to open. An answered notice is not shown again.
 */
#include "menus/store/offers/offer_notice.h"

#include "menus/rewards/item_reward_popup.h"
#include "menus/store/store_test.h"
#include "ui/menu/back_override.h"
#include "ui/tutorial/tutorial_components.h"

using namespace game;
using testing::ElementsAre;

namespace {

class OfferNotice : public test::StoreTest {};

}  // namespace

TEST_F(OfferNotice, NoticeWorksBeforeAnyPurchaseAndRunsOneAction) {
  const auto notice = Add(&OfferNoticePopup::Build);
  IEntity& offer = Offer(2, 10);
  std::string chosen;
  notice->Show(offer, [&] { chosen += "first"; }, [&] { chosen += "second"; });
  // Showing the notice sends an event to the user and the offer. The amount arrives separately as
  // OfferAmountEvent, which the test sends itself.
  EXPECT_THAT(TakeSent().at(0).Targets, ElementsAre(User.Id(), offer.Id()));
  Send<OfferAmountEvent>(User, 1200);
  EXPECT_EQ(TextOf("OfferNotice/Offer") + ", " + TextOf("OfferNotice/Amount"), "10 ◆ for 2 EUR, You get 1,200 gems");
  Back();
  // The second Back must not run an action again: the notice has been answered by the first.
  Back();
  EXPECT_EQ(chosen, "first");

  Give<TitledOfferMarker>(offer);
  notice->Show(offer, {}, {});
  Send<OfferAmountEvent>(User, 10);
  EXPECT_EQ(TextOf("OfferNotice/Offer") + ", " + TextOf("OfferNotice/Amount"), "Title for 2 EUR, You get 10 gems");
}

TEST_F(OfferNotice, NoticeWaitsUntilThePurchasePopupCloses) {
  Add([](GameObject& screen) {
    return OfferNoticeSlot::Build(*Ui::Child(screen, "Home"), *Ui::Child(screen, "Popups"));
  });
  Raise();
  PurchasePopup::Open(Popup, Offer(1), {}, "");
  Give<OfferNoticeComponent>(Offer(2));
  World.Run(2);
  EXPECT_FALSE(Shown("OfferNotice"));
  Back();
  World.Run(1);
  EXPECT_TRUE(Shown("OfferNotice"));
  Give<OfferNoticeComponent>(Offer(3, 10));
  World.Run(1);
  Click("OfferNotice/Cancel");
  World.Run(1);
  EXPECT_EQ(TextOf("OfferNotice/Offer"), "10 ◆ for 3 EUR") << "the next notice follows";
}

TEST_F(OfferNotice, NoticeDoesNotFollowAnotherWindow) {
  const auto slot = Add([](GameObject& screen) {
    return OfferNoticeSlot::Build(*Ui::Child(screen, "Home"), *Ui::Child(screen, "Popups"));
  });
  Raise();
  const Ref<Component> window = GameObject::Create("Window")->GetTransform();
  BackOverride::Take(window, [] {});
  Give<OfferNoticeComponent>(Offer(2));
  World.Run(2);
  EXPECT_FALSE(Shown("OfferNotice"));
  // Releasing the back action is not enough here; the notice waits until the home screen is opened
  // anew.
  BackOverride::Leave(*window);
  World.Run(2);
  EXPECT_FALSE(Shown("OfferNotice"));
  slot->GetGameObject()->SetActive(false);
  slot->GetGameObject()->SetActive(true);
  World.Run(1);
  EXPECT_TRUE(Shown("OfferNotice")) << "the home screen has opened again";
}

TEST_F(OfferNotice, LaterPopupsOpenInFront) {
  const auto reward = Add(&RewardPopup::Build);
  const auto notice = Add(&OfferNoticePopup::Build);
  notice->Show(Offer(2), {}, {});
  reward->Show();
  // The higher sibling index lies in front. The popup's parent is compared for the notice, since
  // that is the object beside the reward.
  EXPECT_GT(reward->GetTransform()->GetSiblingIndex(), notice->GetTransform()->Parent()->GetSiblingIndex());
  Back();
  EXPECT_TRUE(Shown("OfferNotice")) << "the back action closes the window in front";
}

TEST_F(OfferNotice, NoticeWaitsForTheEndOfATutorial) {
  Add([](GameObject& screen) {
    return OfferNoticeSlot::Build(*Ui::Child(screen, "Home"), *Ui::Child(screen, "Popups"));
  });
  Raise();
  IEntity& tutorial = World.Entity("tutorial");
  tutorial.AddOwnGroup<TutorialGroupComponent>();
  Give<TutorialComponent>(tutorial);
  Give<RunningTutorialComponent>(tutorial);
  Give<OfferNoticeComponent>(Offer(2));
  World.Run(2);
  EXPECT_FALSE(Shown("OfferNotice"));
  // The tutorial entity and its other components stay; ending the run alone sets the notice free.
  tutorial.RemoveComponentOf<RunningTutorialComponent>();
  World.Run(1);
  EXPECT_TRUE(Shown("OfferNotice"));
}

TEST_F(OfferNotice, NoticeShowsTheWholeOfferAndReturnsIfUnanswered) {
  const auto slot = Add([](GameObject& screen) {
    return OfferNoticeSlot::Build(*Ui::Child(screen, "Home"), *Ui::Child(screen, "Popups"));
  });
  Raise();
  IEntity& offer = World.Entity("offer");
  // The notice component comes before price, amount and discount, so the popup must not settle for
  // a half-built offer. 4.5 less a quarter is 3.375, shown as 3.38.
  Give<OfferNoticeComponent>(offer);
  Give<OfferPrice>(offer, "EUR", 4.5);
  Give<OfferAmount>(offer, 12);
  Give<SpecialOfferMarker>(offer);
  Give<DiscountFraction>(offer, 0.25f);
  World.Run(0.1f);
  EXPECT_EQ(TextOf("OfferNotice/Offer"), "12 ◆ for 3.38 EUR");

  // Closing the screen is no answer, so the notice returns with it; after Cancel it stays away.
  slot->GetGameObject()->SetActive(false);
  World.Run(0.5f);
  EXPECT_FALSE(Shown("OfferNotice"));
  slot->GetGameObject()->SetActive(true);
  Click("OfferNotice/Cancel");
  slot->GetGameObject()->SetActive(false);
  slot->GetGameObject()->SetActive(true);
  World.Run(0.1f);
  EXPECT_FALSE(Shown("OfferNotice")) << "the player has answered";
}
