
/*
 * Tests what the player finds on returning to the menu: held-back notices, a cleared history, an
 * indicator, offers and rewards. All tests share a world with the same set of systems, so entities
 * and events have to pass through several of them. Much of that work is deferred, which is why
 * frames or seconds pass between an action and its check, and some checks just before the wait
 * prove that nothing happened too early.
 */
#include <gtest/gtest.h>

#include "account/notices/notice_cards.h"
#include "framework/entity.h"
#include "framework/node.h"
#include "menus/competitions/score_rows.h"
#include "menus/garage/item_carousel_screen.h"
#include "menus/home/notice_indicator.h"
#include "menus/items/item_tile_view.h"
#include "menus/navigation/deferred_relays.h"
#include "menus/navigation/navigation_world.h"
#include "menus/rewards/reward_window.h"
#include "menus/rooms/value_forwarding.h"
#include "menus/store/offers/offer_details.h"
#include "menus/upgrades/stats/item_stats_panel.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

struct MenuReturns : testing::Test, NavigationWorld {
  MenuReturns()
      : NavigationWorld({"DeferredRelaySystem", "ScreenBindingSystem", "MenuNavigationSystem",
                         "FrameMarkedIndicatorSystem", "ValueForwardSystem", "LinkedRefSystem", "OfferDetailsSystem",
                         "RewardWindowSystem", "PopupSequenceSystem"}) {}
};

TEST_F(MenuReturns, TheNoticesAreFreedByTheLastPopupThatCloses) {
  IEntity &lower = With(PopupOpenMarker()), &upper = With(PopupOpenMarker());
  With(NoticeOrderComponent());
  Engine().DeleteEntity(upper);
  Frames(2);
  EXPECT_EQ(Count("RelayEventB"), 0);
  // The order was placed while both popups were open, so it is this last deletion that frees it.
  Engine().DeleteEntity(lower);
  EXPECT_EQ(Count("RelayEventB"), 0);
  Frames(2);
  EXPECT_EQ(Count("RelayEventB"), 1);

  Lobby->GetComponentOf<RelayFlagComponent>().Enabled = false;
  With(NoticeOrderComponent());
  Menu->GoHome();
  Frames(2);
  EXPECT_EQ(Count("RelayEventB"), 1);
  EXPECT_EQ(Count("RelayEventA"), 0);
}

TEST_F(MenuReturns, ASignInForgetsWhereThePlayerWas) {
  Menu->GoHome();
  // Creates a history with Home in it; without this step the final check would prove nothing.
  Menu->GoToState(ScreenState::Store, true);
  Send(LobbyReadyEvent(), User);
  EXPECT_EQ(Menu->State(), ScreenState::Home);
  EXPECT_FALSE(Menu->HasHistory());
}

TEST_F(MenuReturns, TheIndicatorLooksAgainInTheNextFrame) {
  auto indicator = Make<NoticeIndicator>([](auto& made, GameObject& object) {
    made.Animator = object.AddComponent<Animator>();
    Ui::OwnEntity(object);
  });
  IEntity& notice = With(NoticeRewardComponent());
  // The notice is not seen at once; the flag changes within the next two frames, in both
  // directions.
  EXPECT_FALSE(indicator->Animator->GetBool(ShownFlag));
  Frames(2);
  EXPECT_TRUE(indicator->Animator->GetBool(ShownFlag));
  Engine().DeleteEntity(notice);
  Frames(2);
  EXPECT_FALSE(indicator->Animator->GetBool(ShownFlag));
}

TEST_F(MenuReturns, ASelectedValueIsKeptButNotSentWhileTheUserIsBusy) {
  std::vector<std::int64_t> sent;
  Watch<ValueForwardEvent>([&](auto& event, IEntity&) { sent.push_back(event.Value); });
  Send(RowSelectedEvent(), With(Of<ForwardedValueComponent>(1)));
  // From here on the user counts as busy: value 2 is stored on the user, but no forward event
  // follows.
  Give(User, ProgressStartedMarker());
  Send(RowSelectedEvent(), With(Of<ForwardedValueComponent>(2)));
  EXPECT_THAT(sent, ElementsAre(1));
  EXPECT_EQ(User.GetComponentOf<LinkedRefComponent>().Value, 2);
}

TEST_F(MenuReturns, AnOfferIsOneLineAndAMessageClosesTheNotice) {
  SetText("offerBundleTitle", "Bundle");
  const auto screen = Ui::Hidden(*Canvas, "Items")->AddComponent<ItemCarouselScreen>();
  auto details = Make({600, 600}, [&](GameObject& object) { return DetailsScreenComponent::Build(object, screen); });
  EXPECT_EQ(Count("ShownItemAttachEvent"), 0);  // no item is shown
  With(Of<OfferAmountComponent>(std::uint8_t{1}, 2.5), Of<OfferLookComponent>("", "Crates"));
  // The amount is written without needless decimals: 2.5 becomes "x2.5" and 3.0 becomes "x3".
  EXPECT_THAT(TextsIn(details->Stats), testing::IsSupersetOf({"Bundle", "Crates", "x2.5"}));
  IEntity& later = With(Of<OfferAmountComponent>(std::uint8_t{1}, 3.0), Of<OfferLookComponent>("", "Paints"));
  EXPECT_THAT(TextsIn(details->Stats), testing::IsSupersetOf({"Paints", "x3"}));
  // The newest offer is shown, and deleting it brings back the earlier one, which was never
  // removed.
  Engine().DeleteEntity(later);
  EXPECT_THAT(TextsIn(details->Stats), testing::IsSupersetOf({"Crates", "x2.5"}));

  Send(Of<NoticeShowEvent>(true), User);
  EXPECT_TRUE(Shown("Notice/Detail"));
  // The arriving message closes the notice opened just above and takes over the title of the stats
  // panel.
  With(Of<DetailsMessageComponent>("Sold out"));
  EXPECT_FALSE(Shown("Notice"));
  EXPECT_EQ(details->Stats->TitleText->Content(), "Sold out");
}

TEST_F(MenuReturns, RewardsOfBothKindsAreShownOneAfterTheOther) {
  // The windows have to exist before any reward is given to the user.
  BuildRewardWindows(*Menu->GetGameObject());
  const EntityId crate = With(Of<ItemTextComponent>("Crate")).Id();
  // Both reward components are added before the lobby is ready, so they compete for the screen and
  // must queue.
  User.AddComponentOf<RewardListComponent>([&](auto& rewards) {
    rewards.Texts.Title = "A new level";
    rewards.Items.Add(crate, 2);
  });
  const EntityId side = With(Of<ParticipantInfoComponent>("", "", "Red")).Id();
  User.AddComponentOf<ParticipantRewardsComponent>([&](auto& rewards) {
    rewards.Texts.Title = "You have won";
    rewards.Participants = {side};
  });
  EXPECT_FALSE(Shown("RewardWindow")) << "its items may still be on their way";
  // This event marks the point from which rewards may appear; the wait lets the first window open.
  Send(LobbyReadyEvent(), User);
  Pass(1);
  // The amount of 2 is not part of this text, which ends after the "x".
  EXPECT_THAT(TextsIn(Shown("RewardWindow")), testing::IsSupersetOf({"A new level", "Crate x"}));
  Push("RewardWindow/Close");
  Pass(1);
  // Closing a window removes its component from the user, so the same reward is not shown again.
  EXPECT_FALSE(User.HasComponentOf<RewardListComponent>());
  EXPECT_THAT(TextsIn(Shown("RewardWindow")), testing::IsSupersetOf({"You have won", "Red"}));
  // Going back has the same effect on the second window as the close button had on the first: its
  // component is removed and it is reported as seen.
  Menu->Back();
  Pass(1);
  EXPECT_FALSE(Shown("RewardWindow") || User.HasComponentOf<ParticipantRewardsComponent>());
  EXPECT_EQ(Count("RewardsSeenEvent"), 2);
}

}  // namespace
}  // namespace game
