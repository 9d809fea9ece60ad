/*
 * Plays through the home screen on a practice machine: activities, party, level notice, opening
 * film, shortcuts, banners, locked modes and the buttons that open other screens. `BusyDesk`
 * supplies what an ordinary practice player lacks, by sharing new entities, changing the user's
 * components and sending events. Tests reach it through `Latest` once the game is running, let
 * some time pass and then read the visible nodes. Each test builds its own machine first and then
 * the game on top of it.
 */
#include "account/notices/entity_card.h"
#include "account/notices/request_events.h"
#include "app/game_run.h"
#include "menus/competitions/timed_entry_rules.h"
#include "menus/play/message_flow.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "menus/rewards/grant_panel.h"
#include "menus/rewards/item_reward_panel.h"
#include "menus/rewards/level_rewards.h"
#include "menus/rewards/reward_track.h"
#include "menus/savings/savings_group.h"
#include "menus/store/offers/offer_panel.h"
#include "model/battle/battle_search.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/graphics/texture.h"
#include "platform/machine/testing.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "practice/practice_desk.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {
namespace {

using test::GameRun;

// `First` is both the id of the first shared entity and the key of the pool group, so that group
// refers to the entity that carries it.
constexpr EntityId First = 930, Forest = 106, MediumHull = 101;

/// Offers one activity of each kind at the same time.
class BusyDesk : public PracticeDesk {
 public:
  // Null until a desk exists, then replaced by each new one. It doesn't own the desk, so use it
  // only while the machine of the current test is alive.
  static inline BusyDesk* Latest = nullptr;
  explicit BusyDesk(PracticePlayer& player) : PracticeDesk(player) { Latest = this; }

  // The five shared entities take the ids 930 to 934 when this is the first call on a desk. The
  // pool group relies on that, as its key is fixed at 930. Item 106 serves as the reward in three
  // of the activities.
  void OfferAll() {
    Share({std::make_shared<PoolGroupComponent>(First), Named("Ann"), Make<PoolMemberComponent>(),
           Make<OwnAmountComponent>(), Make<GoalComponent>([](auto& goal) { goal.Amount = 10; })});
    Share({Make<ItemTextComponent>([](auto& text) { text.Name = "Iron"; }), Make<ItemIconComponent>(),
           Make<TrackEntryComponent>([](auto& entry) { entry.Threshold = 100, entry.RewardId = Forest; })});
    Share({Make<GrantMarker>(), Make<GrantItemComponent>([](auto& grant) { grant.Id = Forest; })});
    Share({Make<RewardItemComponent>([](auto& reward) { reward.Item = Forest; })});
    Share({Named("Storm"), Make<NoticeFilter>(),
           Make<NoticeLinesComponent>([](auto& notice) { notice.Lines = {"Hold on"}; })});
    // The special offer isn't an entity of its own: it is a component added to the existing hull
    // item.
    Client.Add(Client.Get(MediumHull), Make<DetailRecordComponent>([](auto& record) { record.Body = "Only today"; }));
  }
  // The party and its message are two separate entities, which take the next two free ids.
  void Join() {
    Share({Make<PartyMarker>(), Make<UnlockedMarkerComponent>()});
    Share({Named("Anvil"), Make<MessageNoteComponent>([](auto& note) { note.Text = "we need a heavy gun"; })});
  }
  void Ask() { Client.Add(Player.User(), Make<PendingActionComponent>()); }
  // Level and points change before the event goes out, so the event follows the new values.
  void Promote() {
    Client.Change<LevelComponent>(Player.User(), [](auto& level) { level.Level = 5; });
    Client.Change<PointsComponent>(Player.User(), [](auto& points) { points.Points = 2600; });
    Client.Send(Make<LevelChangedEvent>(), {&Player.User()});
  }
  void Invite() {
    Client.Send(Make<InviteEvent>([](auto& invitation) {
                  invitation.Ids = {912, 913};
                  invitation.Name = "Anvil";
                }),
                {&Player.User()});
  }

 private:
  static ComponentPointer Named(const char* text) {
    return Make<NameTextComponent>([&](auto& name) { name.Text = text; });
  }
  // Each call uses up one id, so no two entities shared by the same desk get the same one.
  void Share(std::vector<ComponentPointer> components) { Player.Share(next++, "activity", std::move(components)); }

  EntityId next = First;
};
PRACTICE_DESK(95, BusyDesk);

TEST(HomeRoad, HomeScreenHasRoomForEveryActivity) {
  test::PracticeMachine machine;
  GameRun game(machine);
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  game.Run(2);
  EXPECT_EQ(GameRun::TextOf("Bar/Coins"), "5,000");
  game.Look("home-quiet");
  BusyDesk::Latest->OfferAll();
  game.Run(1);
  for (const char* activity : {"Savings", "Season", "Grants", "Prizes", "Specials", "News"}) {
    EXPECT_TRUE(GameRun::Shown(platform::FormatText("Activities/{0}", activity))) << activity;
  }
  game.Look("home-busy");
  BusyDesk::Latest->Join();
  game.Run(1);
  game.Look("home-party");
  BusyDesk::Latest->Ask();
  game.Run(1);
  game.Look("home-party-asked");
  game.Click("PartyActions (copy)/Confirm");
  // The steps follow one another on purpose: the party request is answered before the invitation
  // comes, and the invitation is gone before the level notice, so that each picture shows one
  // state.
  BusyDesk::Latest->Invite();
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Answers/Accept") != nullptr; }, 300));
  game.Look("home-invited");
  game.Run(8);  // until the invitation has disappeared
  BusyDesk::Latest->Promote();
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("LevelUp/Gain") != nullptr; }, 300));
  game.Run(1);
  EXPECT_EQ(GameRun::TextOf("Gain/Level"), "Level 5");
  game.Look("home-level");
  // Corner 0 is the bottom left and corner 1 the top left. The check below therefore wants the top
  // edge of the notice to lie under the bottom edge of the daily rewards.
  const auto edges = [](const char* path) {
    return GameRun::Shown(path)->GetComponent<RectTransform>()->GetWorldCorners();
  };
  EXPECT_LT(edges("LevelUp/Gain")[1].Y, edges("Home/Reveals")[0].Y) << "the notice covers the daily rewards";
}

TEST(HomeRoad, NewPlayersSeeAFilmBeforeTheTutorial) {
  test::PracticeMachine machine;
  GameRun game(machine);
  // The film counts as not yet seen, and automatic sign-in is off, so the test itself decides when
  // the new player arrives.
  PlayerPrefs::SetInt(IntroVideoPanel::SeenKey, 0);
  PracticeAccess::SignsInByItself() = false;
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignIn") != nullptr; }));
  machine.Server.Player().SignIn("newcomer", true);
  // Looks the node up again on each call and needs it to be shown, so it can't be used once the
  // film has gone.
  const auto film = [] { return GameRun::Shown("Intro")->GetComponent<CanvasGroup>(); };
  ASSERT_TRUE(game.Until([&] { return film()->BlocksRaycasts; }));
  // One frame after the film starts to block clicks it must be fully opaque, which leaves no time
  // for a slow fade-in.
  game.Frame();
  EXPECT_EQ(film()->Alpha, 1) << "the player must not see a menu that ignores clicks";
  game.Run(3);
  const auto picture = GameRun::Shown("Intro/Picture")->GetComponent<RawImage>();
  // A different texture two seconds later proves that the film is playing and not standing still.
  const Ref<Texture> first = picture->Texture();
  game.Run(2);
  EXPECT_NE(picture->Texture(), first);
  EXPECT_TRUE(TutorialOverlay::Instance()->IsPaused);
  Tap(KeyCode::A);
  game.Run(1);
  Tap(KeyCode::Space);
  game.Frame();
  // The film must let clicks through one frame after the second key, while its node is still
  // there. Only a second later is the node expected to be gone and the tutorial to go on.
  EXPECT_FALSE(film()->BlocksRaycasts) << "the menu is visible behind the film";
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("Intro"));
  EXPECT_FALSE(TutorialOverlay::Instance()->IsPaused);
}

TEST(HomeRoad, ShortcutsOpenTheItemsThatTheyName) {
  test::PracticeMachine machine;
  GameRun game(machine);
  const auto atHome = [] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); };
  ASSERT_TRUE(game.Until(atHome));
  game.Run(2);
  EXPECT_EQ(GameRun::TextOf("Shortcuts/Crates"), "Crate x 2");
  for (auto [shortcut, name] : {std::pair{"Hull", "Light hull"}, {"Weapon", "Light gun"}}) {
    EXPECT_EQ(GameRun::TextOf(FormatText("Shortcuts/{0}", shortcut)), name);
    game.Click(FormatText("Shortcuts/{0}", shortcut));
    // The details show the same name as the shortcut, but in capitals.
    EXPECT_EQ(GameRun::TextOf("Details/Name"), ToUpper(name));
    game.Click("Bar/Home");
  }
  game.Click("Shortcuts/Modules");
  EXPECT_TRUE(GameRun::Shown("Upgrades/Window"));
  Tap(KeyCode::Escape);
  game.Run(0.5f);
  game.Click("Bar/Home");
  game.Click("Shortcuts/Crates");
  EXPECT_EQ(ScreenStateManager::Instance()->State(), ScreenState::Store);
}

TEST(HomeRoad, BannersDoNotChangeBehindAWindow) {
  test::PracticeMachine machine;
  GameRun game(machine);
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  game.Run(2);
  BusyDesk::Latest->OfferAll();
  game.Run(1);
  // Compares the title only at the start and at the end of the wait. The time must therefore be
  // long enough for a change, and a return to the same title would count as no change. Each call
  // also moves the game on by that time.
  const auto changesWithin = [&](float seconds) {
    const std::string before = GameRun::TextOf("Section0/Banner (copy)/Texts/Title");
    game.Run(seconds);
    return GameRun::TextOf("Section0/Banner (copy)/Texts/Title") != before;
  };
  EXPECT_TRUE(changesWithin(11));
  game.Click("Activities/Grants");
  EXPECT_FALSE(changesWithin(11));
  game.Click("Grants/Close");
  EXPECT_TRUE(changesWithin(11));

  game.Click("Bar/Garage");
  // The reward is added while the garage is open, so its window is there before the home screen
  // returns. The banners must notice a window that is already open, not just one that opens later.
  CurrentUser::Entity()->AddComponentOf<LevelRewardsComponent>([](auto& rewards) { rewards.Level = 5; });
  game.Run(1);
  ScreenStateManager::Instance()->ClearHistoryAndGoHome();
  game.Run(1);
  EXPECT_FALSE(changesWithin(11)) << "the window was open before the home screen";
  game.Click("NewLevel/Close");
  EXPECT_TRUE(changesWithin(11));
}

TEST(HomeRoad, LockedModeShowsTheRequiredLevel) {
  test::PracticeMachine machine;
  GameRun game(machine);
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  PracticePlayer& player = machine.Server.Player();
  // The player who is signed in at the start is replaced by a newcomer, for whom one mode is still
  // locked.
  player.SignOut();
  player.SignIn("newcomer", true);
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  game.Run(1);
  ScreenStateManager::Instance()->GoToStateMinus20();
  game.Run(1);
  EXPECT_EQ(GameRun::TextOf("Free for all/Lock"), "From level");
  EXPECT_TRUE(GameRun::Shown("Free for all/Level"));
  EXPECT_FALSE(GameRun::Shown("Free for all/Pick")->GetComponent<Button>()->Interactable());
  // The other mode shows neither lock nor level, so the lock depends on the mode and isn't put on
  // all of them.
  EXPECT_FALSE(GameRun::Shown("Flags/Lock") || GameRun::Shown("Flags/Level"));
}

TEST(HomeRoad, ModesButtonAlsoReturnsToTheHomeScreen) {
  test::PracticeMachine machine;
  GameRun game(machine);
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  // The same button is clicked each time: "Choose a mode" leads away from home, "Back" returns,
  // and the third round proves that the caption and the home screen are restored.
  for (const char* caption : {"Choose a mode", "Back", "Choose a mode"}) {
    EXPECT_EQ(GameRun::TextOf("Lines/Idle"), caption);
    // The `string_view` makes this a comparison of the text and not of two pointers.
    EXPECT_EQ(static_cast<bool>(GameRun::Shown("Home/Play")), caption != std::string_view("Back"));
    game.Click("PlayPanelHolder/PlayPanel");
    game.Run(0.5f);
  }
}

TEST(HomeRoad, ADoubleClickOpensAScreenOnce) {
  test::PracticeMachine machine;
  GameRun game(machine);
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  for (auto [button, screen] :
       {std::pair{"Bar/Settings", ScreenState::Settings}, {"PlayPanelHolder/PlayPanel", ScreenState::BattleModes}}) {
    // The first double click must open the screen and the second must lead home. If both clicks of
    // a pair counted, Settings would open and close again, and the state would be Home where
    // Settings is expected.
    for (ScreenState expected : {screen, ScreenState::Home}) {
      for (int i = 0; i < 2; ++i) {
        Click(GameRun::Shown(button));
        game.Run(0.1f);
      }
      EXPECT_EQ(ScreenStateManager::Instance()->State(), expected) << button;
      // Keeps the next pair of clicks apart from this one, whose clicks are only 0.1 seconds
      // apart.
      game.Run(0.5f);
    }
  }
}

}  // namespace
}  // namespace game
