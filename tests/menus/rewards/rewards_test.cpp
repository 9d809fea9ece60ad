/*
 * Checks the reward popups as a group: a list, a grid, counters and a text. A popup opens when its
 * data component is given to the user, and closing it, by button or by going back, sends
 * ItemPopupClosedEvent. The systems share the user entity and the menu's overlay, so the tests
 * also look at the markers and overlay counts that must be cleared afterwards.
 */
#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_model_provider.h"
#include "menus/navigation/navigation_world.h"
#include "menus/rewards/reward_popups.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "platform/ui/image.h"
#include "platform/ui/pointer_reach.h"
#include "ui/animation/animator_switches.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/entity_marks.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_requests.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

using Counts = OrderedMap<EntityId, std::int32_t>;

class Rewards : public testing::Test, protected NavigationWorld {
 protected:
  Rewards()
      : NavigationWorld({"CounterPopupSystem", "TextPopupSystem", "RewardListPopupSystem", "RewardGridPopupSystem",
                         "PopupSequenceSystem", "PopupStepSystem", "PopupMarkerSystem", "ItemRewardPanelSystem"}) {
    // Registered before the popups are built, so that they can find the provider from the start.
    ServiceRegistry::Instance().Register(std::make_shared<ItemModelProvider>());
    Lobby->AddComponent(Make({1920, 1080}, &BuildRewardPopups));
    Send(LobbyReadyEvent(), User);
  }

  template <class... Components>
  EntityId Item(const char* name, const Components&... components) {
    return With(Of<ItemTextComponent>(name), Of<ItemIconComponent>(name), components...).Id();
  }
  void Close() {
    // Lets the popup finish opening before its button is pressed.
    Pass(0.5f);
    Push("Close");
  }
};

TEST_F(Rewards, RowsAppearInTurnUnderOverlay) {
  // No entity has this id. Its entry in the counts must be passed over, so three entries give two
  // rows.
  constexpr EntityId soldOut = 123456;
  Give(User, PopupPendingMarker(), Of<RewardPopupData>(Counts{{soldOut, 1}, {Item("Sand"), 1}, {Item("Crate"), 3}}),
       Of<RewardPopupHeader>("", "Gifts"));
  EXPECT_EQ(TextOf("RewardList/Title"), "Gifts");
  // A single item has no count, so the multiplication sign appears only in the crate's name.
  EXPECT_THAT(Texts("RewardRow/Name"), ElementsAre("Sand", "Crate x"));
  EXPECT_FLOAT_EQ(AllShown("RewardRow")[1]->GetComponent<DelayedTrigger>()->Delay, 0.3f);
  EXPECT_TRUE(Menu->GetComponent<Animator>()->GetBool("Overlay") && User.HasComponentOf<MarkedComponent>());
  EXPECT_FALSE(User.HasComponentOf<PopupQueuedComponent>());
  // 0.2 seconds is less than the second row's delay of 0.3, so its count is still empty; another
  // second brings it in.
  Pass(0.2f);
  EXPECT_THAT(Texts("RewardRow/Count"), ElementsAre("")) << "the row is still invisible";
  Pass(1);
  EXPECT_THAT(Texts("RewardRow/Count"), ElementsAre("3"));

  Close();
  EXPECT_FALSE(Shown("RewardList") || Menu->GetComponent<Animator>()->GetBool("Overlay"));
  // What opening added to the overlay counts must be taken back, or the overlay would outlast the
  // popup.
  EXPECT_EQ(Menu->OverlayCountA + Menu->OverlayCountB, 0);
  EXPECT_EQ(Count("ItemPopupClosedEvent"), 1);
  EXPECT_EQ(Count("PopupStepEvent"), 1);
  EXPECT_FALSE(User.HasComponentOf<MarkedComponent>() || User.HasComponentOf<PopupPendingMarker>());
}

TEST_F(Rewards, RewardsOpenInFrontOfAnOpenWindow) {
  // The window is added as the last child beside the popups and so lies over them until they come
  // to the front.
  const Ref<GameObject> window = Ui::Child(*Shown("RewardPopups")->GetTransform()->Parent()->GetGameObject(), "Window");
  BackOverride::Take(Ref<Component>(window->AddComponent<Image>()), [] {});
  Give(User, Of<RewardPopupData>(Counts{{Item("Sand"), 1}}), Of<RewardPopupHeader>("", "Gifts"));
  Pass(0.5f);
  EXPECT_TRUE(PointerReach::Includes(*Shown("RewardList/Close")));
}

TEST_F(Rewards, GridReplacesItemsWhenItOpensAgain) {
  for (const char* name : {"Sand", "Steel"}) {
    // The data has an item of its own here, Crate, and a second set of counts: this form opens the
    // grid instead of the list. In the second round only Steel may be left.
    Give(User, Of<RewardPopupData>(Counts(), Item("Crate"), Counts{{Item(name), 1}}));
    EXPECT_THAT(Texts("RewardRow/Name"), ElementsAre(name));
    EXPECT_EQ(Shown("RewardGrid/Icon")->GetComponent<SpriteByKeyImage>()->Key, "Crate");
    Close();
    User.RemoveComponentOf<RewardPopupData>();
  }
}

TEST_F(Rewards, CloseButtonStaysOnScreenWithManyRewards) {
  Counts many;
  // Each call makes a new entity with its own id, so the map gets forty entries rather than one
  // with a higher count.
  for (int i = 0; i < 40; ++i) many.Add(Item("Sand"), 1);
  for (bool isList : {true, false}) {
    if (isList) Give(User, Of<RewardPopupHeader>("", "Gifts"));
    Give(User, isList ? Of<RewardPopupData>(many) : Of<RewardPopupData>(Counts(), Item("Crate"), many));
    Pass(0.5f);
    // A point below zero would lie under the lower edge of the screen.
    EXPECT_GT(ScreenPointOf(Shown("Close")).Y, 0);
    Close();
    User.RemoveComponentOf<RewardPopupData>();
    // The header belongs to the list and must not remain for the grid's round.
    if (isList) User.RemoveComponentOf<RewardPopupHeader>();
  }
}

TEST_F(Rewards, ServerIsNotifiedWhenAnyPopupCloses) {
  Give(User, Of<CounterPopupData>(3, 4));
  Menu->Back();
  EXPECT_EQ(Count("ItemPopupClosedEvent"), 1);
  Give(User, TextPopupData());
  // The wait lets the text popup open before the menu goes back.
  Pass(0.5f);
  Menu->Back();
  Give(User, Of<RewardPopupData>(Counts(), Item("Crate")));
  Menu->Back();
  EXPECT_EQ(Count("ItemPopupClosedEvent"), 3);
  Pass(0.5f);
  EXPECT_FALSE(Shown("Counters") || Shown("NewRules") || Shown("RewardGrid"));
}

TEST_F(Rewards, CountersAreSkippedWhilePointerIsBlocked) {
  // Answers the query as if something blocked the pointer.
  Watch<PointerBlockQuery>([](auto& query, IEntity&) { query.Blocked = true; });
  Give(User, Of<CounterPopupData>(3, 4));
  EXPECT_FALSE(Shown("Counters"));
  // The skipped popup still reports that it was closed, so whoever waits for the event can go on.
  EXPECT_EQ(Count("ItemPopupClosedEvent"), 1);

  User.RemoveComponentOf<CounterPopupData>();
  // The marker is given before the counters, so it is in place when they decide whether to open.
  // Two popups are asked for at once, and the user now has PopupQueuedComponent, which a single
  // popup does not leave behind.
  Give(User, Of<RewardPopupData>(Counts(), Item("Crate")), PopupUnskippableMarker(), Of<CounterPopupData>(3, 4));
  EXPECT_THAT(TextOf("Counters/Second"), testing::EndsWith("4"));
  EXPECT_TRUE(User.HasComponentOf<PopupQueuedComponent>());
}

}  // namespace
}  // namespace game
