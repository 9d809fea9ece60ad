/*
 * Plays through the ranking, friends, profile, account and results in a whole game with a practice
 * server in the same process. Most tests click through the menus with GameRun and then compare the
 * texts on the screen with the components of the user. Where the server has to act first or answer
 * late, a test sends the event through the ServerClient or changes an entity there, and lets the
 * game run until it has arrived. CrowdDesk joins the desks of the server to count passwords and to
 * add players to the ranking, and the fixture offers helpers that read lists from the screen.
 */
#include <gmock/gmock.h>

#include "account/login/form_reply.h"
#include "account/login/sign_in.h"
#include "app/game_run.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "game_run.h"
#include "menus/account/account_page.h"
#include "menus/account/user_level_view.h"
#include "menus/competitions/timed_entries_panel.h"
#include "menus/daily/daily_entries.h"
#include "menus/garage/vehicle_preview.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/snap_item_selector.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friend_rows.h"
#include "menus/players/player_search.h"
#include "menus/players/shared_players.h"
#include "menus/ranking/leaderboard.h"
#include "menus/ranking/leaderboard_rows.h"
#include "menus/results/level_progress_bars.h"
#include "menus/results/result_tables.h"
#include "menus/rewards/progress_badge.h"
#include "menus/rewards/reward_popups.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/rooms/battle_room_settings.h"
#include "model/user/block_list.h"
#include "model/user/user_components.h"
#include "platform/core/base64.h"
#include "platform/machine/testing.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "practice/practice_desk.h"
#include "support/screen_check.h"
#include "ui/gauges/moving_bars.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/text/text_label_adapter.h"

namespace game {
namespace {

using test::GameRun;
using testing::Contains;
using testing::ElementsAre;

/// Adds more players to the ranking than the practice server has, and counts new passwords.
class CrowdDesk : public PracticeDesk {
 public:
  // The desk built last, which belongs to the player of the running test, since every test starts
  // a machine of its own.
  static inline CrowdDesk* Latest = nullptr;
  // Counts over the whole life of the desk and is not reset between attempts, so a test has to
  // compare it with a running total.
  int Passwords = 0;

  explicit CrowdDesk(PracticePlayer& player) : PracticeDesk(player) {
    Latest = this;
    Answer<SecretSubmittedEvent>([this](auto&, auto&) { ++Passwords; });
  }

  /// Sends the next part of the ranking.
  void Come() {
    // Shares every player before the list is sent, so that the records refer to entities the
    // client already knows. Together with the six players of the practice ranking the three new
    // ones make a total of 9.
    auto more = Make<OrderedListSnapshotEvent>();
    for (EntityId id : {811, 812, 813}) {
      Player.Share(id, "late player",
                   {std::make_shared<PlayerGroupComponent>(id),
                    Make<NameTextComponent>([&](auto& name) { name.Text = FormatText("Late{0}", id); }),
                    Make<LevelComponent>(), Make<EntryActivityComponent>()});
      more->Records.push_back({id, 1.0, 1});
    }
    more->Total = 9;
    Client.Send(more, {&Player.User()});
  }
};
// The tests never construct a CrowdDesk themselves. This line makes the practice server build one,
// which also sets Latest.
PRACTICE_DESK(92, CrowdDesk);

class PlayersRoad : public testing::Test {
 protected:
  // The failed EXPECT of a constructor is recorded, but the test body still runs.
  PlayersRoad() { EXPECT_TRUE(Shows("Home/Play")); }

  // Connection and user are checked before the path, because a part of the menu can be visible
  // while there is no user yet. Tests may then call CurrentUser::Required() right after a success.
  bool Shows(std::string_view path) {
    return game.Until([&] { return GameRun::IsConnected() && CurrentUser::Entity() && GameRun::Shown(path); });
  }
  // The first wait lets a window that has just been opened build its field. The second one is
  // longer, so that a delayed check of the text and the answer of the server are over when the
  // caller goes on. The input must be visible, and it may be a parent of the field.
  void Fill(std::string_view input, std::string_view text) {
    game.Run(0.5f);
    const auto field = GameRun::Shown(input)->GetComponentInChildren<InputField>();
    field->SetText(text);
    game.Run(1.5f);
  }
  // Returns a reference to the live component, so each call sees the current lists without a copy.
  static const EntryListsComponent& Lists() { return CurrentUser::Required().GetComponentOf<EntryListsComponent>(); }
  // Equal names fall together in the set, so Rows().size() counts different names. The order of
  // the rows is lost as well, which is why the ranking has its own helper.
  static std::set<std::string> Rows() {
    std::set<std::string> names;
    for (auto& row : Object::FindObjectsOfType<EntryRowLinks>()) names.insert(row->NameLabel->Primary->Content());
    return names;
  }

  /// Returns the visible names from top to bottom.
  static std::vector<std::string> Ranking() {
    // The key is the height on the screen, sorted from large to small, because Y grows upwards.
    // The order in which the rows are found therefore doesn't matter. Two rows at exactly the same
    // height would leave only one name.
    std::map<float, std::string, std::greater<>> names;
    for (auto& row : Object::FindObjectsOfType<OrderedEntryView>())
      names[platform::ScreenPointOf(row).Y] = row->NameText->Content();
    std::vector<std::string> sorted;
    for (auto& [height, name] : names) sorted.push_back(name);
    return sorted;
  }

  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(PlayersRoad, RankingListsThePlayersAndReleasesThem) {
  game.Click("Corner/FindPlayers");
  game.Run(1);
  EXPECT_THAT(Ranking(), ElementsAre("1. Anvil", "2. Badger", "3. Comet", "4. player", "5. Drifter", "6. Ember"));

  // Looks the entity up at each call, so that the two readings below are taken from the bar as it
  // is at that moment.
  const auto timeLeft = [] { return EntityLookup::GetEntityById(803).GetComponentOf<FillBarHolder>().Fill(); };
  const float before = timeLeft();
  game.Run(1);
  EXPECT_LT(timeLeft(), before) << "Comet's battle continues";
  // 802 is not in a battle, so its bar is empty. It serves as the counterpart to the moving bar of
  // 803.
  EXPECT_EQ(EntityLookup::GetEntityById(802).GetComponentOf<FillBarHolder>().Fill(), 0);

  ServerClient& client = machine.Server.Player().Client;
  // Runs the game briefly before it reads the flag, since a marker changed on the server needs a
  // moment to reach the row.
  const auto isPlaying = [&] {
    game.Run(0.2f);
    return EntityLookup::GetEntityById(802).GetComponentOf<OrderedEntryView>().Playing;
  };
  client.Add(client.Get(802), std::make_shared<EntryInBattleMarker>());
  EXPECT_TRUE(isPlaying());
  client.Remove<EntryInBattleMarker>(client.Get(802));
  EXPECT_FALSE(isPlaying());
  // A row can lose its activity while it is visible. Both labels and the flag must then be
  // cleared, or the old battle would stay on the screen.
  client.Remove<EntryActivityComponent>(client.Get(803));
  game.Run(0.2f);
  const auto& comet = EntityLookup::GetEntityById(803).GetComponentOf<OrderedEntryView>();
  EXPECT_EQ(comet.KindText->Content() + comet.PairText->Content(), "");
  EXPECT_FALSE(comet.Playing);

  // Makes 9 players, of whom 7 fit on the page. One click on "Down" goes to the end of what is
  // visible next, so places 2 to 8 are shown and Late813 stays below.
  CrowdDesk::Latest->Come();
  game.Run(1);
  game.Click("Paging/Down");
  game.Run(1);
  EXPECT_THAT(Ranking(),
              ElementsAre("2. Badger", "3. Comet", "4. player", "5. Drifter", "6. Ember", "7. Late811", "8. Late812"));
  game.Click("Paging/Refresh");
  // There is no wait between the click and this check, because the list fills again as soon as the
  // server has answered.
  EXPECT_THAT(Ranking(), testing::IsEmpty()) << "the list is empty for a moment, which makes the refresh visible";
  EXPECT_TRUE(GameRun::Shown("Main/Waiting"));
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("Main/Waiting"));
  EXPECT_THAT(Ranking(), ElementsAre("1. Anvil", "2. Badger", "3. Comet", "4. player", "5. Drifter", "6. Ember"));

  // Two clicks without a pause cause two requests. The players added by Come() arrive between the
  // answers, and the list must still start with the first place afterwards.
  for (int clicks = 0; clicks < 2; ++clicks) game.Click("Paging/Refresh");
  ASSERT_TRUE(game.Until([] { return !Ranking().empty(); }, 60));  // the server has answered the first click
  CrowdDesk::Latest->Come();
  game.Run(1);
  EXPECT_THAT(Ranking(), Contains("1. Anvil")) << "the second click must not divide the list";

  game.Click("Bar/Home");
  game.Run(1);
  // Leaving the page has to give back what it requested: the entities of the ranking disappear
  // from the client, and no request of the user remains open.
  EXPECT_FALSE(EntityLookup::HasEntity(801));
  EXPECT_TRUE(CurrentUser::Required().GetComponentOf<EntityRequestsComponent>().Requests.empty());
}

TEST_F(PlayersRoad, PlayerMenuInTheRankingSendsAFriendRequest) {
  game.Click("Bar/Players");
  game.Run(1);
  const auto& row = EntityLookup::GetEntityById(802).GetComponentOf<OrderedEntryView>();
  const auto more = row.GetTransform()->Find("Texts/More")->GetGameObject();
  // The tooltip is brought up on purpose before the click, since it appears next to the button and
  // must not catch the click.
  platform::MoveTo(more);
  game.Run(1);  // the button's tooltip appears
  platform::PressMouse(0);
  platform::ReleaseMouse(0);  // in the same frame, like a tap on a touchpad
  game.Run(0.5f);
  ASSERT_TRUE(GameRun::Shown("Befriend"));
  platform::Tap(KeyCode::Escape);
  game.Run(0.5f);
  EXPECT_TRUE(!GameRun::Shown("Befriend") && GameRun::Shown("Ranking")) << "the key closes the menu, but not the page";
  // Opens the menu a second time, which shows that closing it with the key has left the button
  // usable.
  Click(more);
  ASSERT_TRUE(Shows("Befriend"));
  EXPECT_FALSE(GameRun::Shown("OwnProfile"));
  ASSERT_TRUE(GameRun::Shown("Promote"));
  EXPECT_FALSE(GameRun::Shown("Promote")->GetComponent<Selectable>()->IsInteractable())
      << "the user and this player are not in the same room";
  game.Click("Befriend");
  game.Run(0.5f);
  EXPECT_TRUE(Lists().AwaitingIds.Contains(802));
}

TEST_F(PlayersRoad, NameInTheRankingOpensAMenuForBlocking) {
  game.Click("Bar/Players");
  game.Run(1);
  // The same entry changes its label, so the loop expects "Block" first and "Unblock" after the
  // player has been blocked. At the end the list is empty again.
  for (const char* action : {"Block", "Unblock"}) {
    // Looked up anew in each round instead of being kept from the first one, in which the menu and
    // the block list have changed.
    const auto& row = EntityLookup::GetEntityById(802).GetComponentOf<OrderedEntryView>();
    platform::MoveTo(row.GetTransform()->Find("Texts/Person"));
    platform::PressMouse(0);
    if (action == std::string_view("Block")) game.Run(0.1f);  // the other click is pressed and released in one frame
    platform::ReleaseMouse(0);
    ASSERT_TRUE(Shows("TargetMenu (copy)/Block"));
    EXPECT_EQ(GameRun::TextOf("TargetMenu (copy)/Block"), action);
    game.Click("TargetMenu (copy)/Block");
    game.Run(0.5f);
  }
  EXPECT_TRUE(CurrentUser::Required().GetComponentOf<BlockListComponent>().Ids.empty());
}

TEST_F(PlayersRoad, PlayerMenuShowsTheProfile) {
  game.Click("Bar/Players");
  game.Run(1);
  // The second visit would fail if the first one left the popup or its data behind.
  for (int visit = 0; visit < 2; ++visit) {
    Click(EntityLookup::GetEntityById(802).GetComponentOf<OrderedEntryView>().GetTransform()->Find("Texts/More"));
    game.Click("PlayerMenu (copy)/Profile");
    ASSERT_TRUE(Shows("RewardList/Title"));
    EXPECT_EQ(GameRun::TextOf("RewardList/Title"), "Badger");
    EXPECT_EQ(GameRun::TextOf("RewardList/Subtitle"), "Level 5");
    EXPECT_FALSE(CurrentUser::Required().HasComponentOf<RewardPopupData>())
        << "the reward would open again after a battle";
    game.Click("RewardList/Close");
    game.Run(0.5f);
    EXPECT_FALSE(GameRun::Shown("RewardList/Title"));
  }
}

TEST_F(PlayersRoad, HomeKeyClosesThePlayerMenuAndItsScreen) {
  game.Click("Bar/Players");
  game.Run(1);
  Click(EntityLookup::GetEntityById(802).GetComponentOf<OrderedEntryView>().GetTransform()->Find("Texts/More"));
  ASSERT_TRUE(Shows("PlayerMenu (copy)"));
  // Lets the menu finish opening, so that the key meets a menu that is ready for input.
  game.Run(0.5f);
  platform::Tap(platform::KeyCode::Home);
  game.Run(0.5f);
  EXPECT_TRUE(GameRun::Shown("Home/Play"));
  EXPECT_FALSE(GameRun::Shown("PlayerMenu (copy)"));
}

TEST_F(PlayersRoad, ItemOfferCanBeTakenOnce) {
  game.Click("Bar/Garage");
  game.Click("Sections/Hulls");
  game.Run(0.5f);
  Click(Object::FindObjectOfType<SnapItemSelector>()->Views.at(1));
  game.Click("ShowOffer");
  game.Run(1);
  // Collects the texts anew at each call, because taking the offer replaces them. The offer window
  // must be open.
  const auto texts = [] {
    std::set<std::string> shown;
    for (auto& text : GameRun::Shown("ItemOffer/Area")->GetComponentsInChildren<Text>()) shown.insert(text->Content());
    return shown;
  };
  EXPECT_TRUE(texts().contains("Crate") && texts().contains("x1"));
  game.Click("Area/Take");
  game.Run(0.5f);
  EXPECT_TRUE(texts().contains("The crate is yours"));
  EXPECT_FALSE(GameRun::Shown("Area/Take"));
  EXPECT_EQ(EntityLookup::GetEntityById(209).GetComponentOf<OwnedQuantityComponent>().Quantity, 3);
  game.Click("ItemOffer/Close");
  game.Run(0.5f);
  EXPECT_TRUE(GameRun::Shown("Buy/Primary"));
  // After the offer has been taken the normal purchase must be back, while the button for the
  // offer disappears with it.
  EXPECT_FALSE(GameRun::Shown("ShowOffer")) << "the button promises an offer that no longer exists";
}

TEST_F(PlayersRoad, ResultTableShowsTheGainedPoints) {
  IEntity& user = CurrentUser::Required();
  // The total already includes the 400 points gained below, so 1000 were there before the battle.
  // The two fills of the hull's bar, 0.1 and 0.3, depend on both numbers and have to be changed
  // with them.
  EntityLookup::GetEntityById(200).GetComponentOf<ProgressComponent>().Current = 1400;
  // No battle is played. The component alone is enough to open the result, and its only row
  // carries the id of the user.
  user.AddComponentOf<ResultComponent>([&](auto& result) {
    result.Tables.ListC = {{.RecordId = user.Id(), .ItemIdA = 105, .ItemIdB = 107, .ItemIdC = 100, .ItemIdD = 103}};
    result.Tables.MapId = 600;
    result.Tables.Personal.GainedPoints = 50;
    result.Tables.Personal.GainedItemPoints = 400;
  });
  ASSERT_TRUE(Shows("Result/Earnings"));
  game.Click("Row/Table");
  // The bars and numbers move to their final values, so the checks wait until this is over.
  game.Run(3);
  EXPECT_EQ(GameRun::TextOf("Progress/User/Gain"), "+50");
  const auto hull = GameRun::Shown("Progress/Hull")->GetComponent<LevelProgressBarView>();
  EXPECT_NEAR(hull->Bar->FirstFill->FillAmount(), 0.1f, 0.01f);
  EXPECT_NEAR(hull->Bar->SecondFill->FillAmount(), 0.3f, 0.01f);
}

TEST_F(PlayersRoad, TasksAppearAfterABattleThatHasAdvancedOne) {
  const PracticePlayer& player = machine.Server.Player();
  // The task stands at 1 of 3: it has advanced, but is not finished. It exists before the first
  // result is added.
  player.Client.Share(
      990, {Make<DailyEntryMarker>(), Make<EntryLevelComponent>(), Make<EntryProgressComponent>([](auto& task) {
              task.Current = 1;
              task.Maximum = 3;
            })});
  game.Run(0.5f);
  IEntity& user = CurrentUser::Required();
  // Shows a new result and leaves it. The old component has to go first, because an entity holds
  // one component of a type. An ASSERT inside returns only from this lambda, so the test itself
  // would go on after a failure.
  const auto leaveResult = [&] {
    user.RemoveComponentIfPresent<ResultComponent>();
    user.AddComponentOf<ResultComponent>([&](auto& result) {
      result.Tables.ListC = {{.RecordId = user.Id(), .ItemIdA = 105, .ItemIdB = 107, .ItemIdC = 100, .ItemIdD = 103}};
      result.Tables.MapId = 600;
    });
    game.Run(0.5f);  // hides the buttons of the previous result
    ASSERT_TRUE(game.Until([] { return GameRun::Shown("Buttons/Leave") != nullptr; }));
    EXPECT_FALSE(GameRun::Shown("EntryView (copy)")) << "the tasks would cover the earnings";
    game.Click("Buttons/Leave");
  };
  // The first result is left without touching anything else, and the tasks must appear by
  // themselves.
  leaveResult();
  EXPECT_TRUE(Shows("EntryView (copy)"));
  game.Click("Content/Close");

  // This time the player opens and closes the tasks before they would appear. The second after
  // each click leaves room for the automatic opening, which must not happen any more.
  leaveResult();
  game.Run(0.25f);
  for (const char* button : {"Activities/Open", "Content/Close"}) {
    Click(GameRun::Shown(button));  // at once, before the tasks appear by themselves
    game.Run(1);
  }
  EXPECT_FALSE(GameRun::Shown("EntryView (copy)")) << "the player has already seen the tasks";
}

TEST_F(PlayersRoad, AcceptedRequestAddsAFriend) {
  game.Click("Bar/Players");
  // Two requests are waiting. One is accepted below, which leaves 1 in the list and raises the
  // friends from 2 to 3.
  EXPECT_EQ(GameRun::TextOf("Friends/Requests"), "2");
  game.Click("People/Friends");
  game.Run(1);
  EXPECT_EQ(Rows(), (std::set<std::string>{"Anvil", "Drifter"}));
  const auto row = Object::FindObjectOfType<EntryRowLinks>();
  // Press and release are separated by a frame step, so this is a click that lasts longer than one
  // frame.
  platform::MoveTo(row->NameLabel);
  platform::PressMouse(0);
  game.Run(0.1f);
  platform::ReleaseMouse(0);
  game.Run(0.1f);
  EXPECT_THAT(GameRun::TextOf("Hint/Bubble"), testing::HasSubstr("invite"));
  // The bubble has to appear near the row that was clicked. A distance of 100 leaves room for its
  // own height.
  EXPECT_LT(std::fabs(ScreenPointOf(GameRun::Shown("Hint/Bubble")).Y - ScreenPointOf(row).Y), 100);

  game.Click("Tabs/Requests");
  // Checked directly after the click on the tab, since the hint belongs to a row that is no longer
  // shown.
  EXPECT_FALSE(GameRun::Shown("Hint/Bubble"));
  game.Click("Answer/Accept");
  game.Run(1);
  EXPECT_EQ(Rows().size(), 1u);
  EXPECT_EQ(Lists().PendingIds.size(), 1u);

  game.Click("Tabs/Friends");
  game.Run(1);
  EXPECT_EQ(Rows().size(), 3u);
  EXPECT_EQ(Lists().AcceptedIds.size(), 3u);
  // Each round removes the first row that is found and confirms it in the dialog. The counter only
  // limits the rounds to the three friends, its value is not used.
  for (int left = 3; left > 0; --left) {
    game.Click("Actions/Remove");
    game.Click("RemoveFriend/Remove");
    game.Run(1);
  }
  EXPECT_EQ(GameRun::TextOf("List/Empty"), "You have no friends here yet.");
}

TEST_F(PlayersRoad, HintInTheFriendsWindowClosesWithTheWindow) {
  game.Click("Bar/Players");
  game.Click("People/Friends");
  game.Run(1);
  platform::MoveTo(Object::FindObjectOfType<EntryRowLinks>()->NameLabel);
  platform::PressMouse(0);
  game.Run(0.1f);
  platform::ReleaseMouse(0);
  game.Run(0.5f);
  EXPECT_TRUE(GameRun::Shown("Hint/Bubble"));
  // The number of windows that Escape has to close is left open. The loop ends at the home screen
  // or after four keys, so a window that does not close cannot hang the test.
  for (int keys = 0; keys < 4 && !GameRun::Shown("Home/Play"); ++keys) {
    platform::Tap(KeyCode::Escape);
    game.Run(0.7f);
  }
  EXPECT_TRUE(GameRun::Shown("Home/Play"));
  EXPECT_FALSE(GameRun::Shown("Hint/Bubble"));
}

TEST_F(PlayersRoad, FriendRequestThatArrivesLaterIsListed) {
  game.Click("Bar/Players");
  game.Click("People/AddFriend");
  // The window for adding friends has a link to the list, and must close itself when the list
  // opens.
  game.Click("AddFriend/Buttons/Friends");
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("AddFriend/Buttons"));
  // The server sends a new friend while the list is open. The row must be added without opening
  // the window again.
  auto names = std::make_shared<EntryAcceptedNamesEvent>();
  names->Names = {{803, "Comet"}};
  machine.Server.Player().Client.Send(names, {&machine.Server.Player().User()});
  game.Run(1);
  EXPECT_TRUE(Rows().contains("Comet"));

  // Also arrives while the window is open. Since the player could see it there, the sign for
  // requests must not appear after the window has closed.
  auto request = std::make_shared<PendingIdAddedEvent>();
  request->Id = 802;
  machine.Server.Player().Client.Send(request, {&machine.Server.Player().User()});
  game.Run(1);
  platform::Tap(KeyCode::Escape);
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("Friends/Requests")) << "the player has seen the request in the list";
}

TEST_F(PlayersRoad, SearchByNameSendsAFriendRequest) {
  game.Click("Bar/Players");
  game.Click("People/AddFriend");
  Fill("AddFriend/Name", "nobody");
  game.Click("Name/Field/Send");
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Result/Add"));

  // Written in small letters although the player is called Badger, so the search must ignore the
  // case.
  Fill("AddFriend/Name", "badger");
  game.Click("Name/Field/Send");
  ASSERT_TRUE(Shows("Result/Add"));
  for (const char* button : {"Result/Profile", "RewardList/Close"}) game.Click(button);
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("RewardList/Close")) << "the profile would cover the search";
  // The text changes after the result, which makes the old result invalid. The reply sent next
  // carries the id found for "badger" and must not bring the button back.
  Fill("AddFriend/Name", "badge");
  auto late = std::make_shared<EntryQueryReplyEvent>();
  late->Found = true;
  late->Id = 802;
  machine.Server.Player().Client.Send(late, {&machine.Server.Player().User()});
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Result/Add")) << "the reply belongs to the previous name";
  // Empties the field, so that the typed characters below form the whole name. The final "\r"
  // stands for the Return key and starts the search.
  Fill("AddFriend/Name", "");
  game.Click("AddFriend/Name/Field");
  platform::Type("badger\r");
  game.Click("Result/Add");  // also takes the focus from the field
  game.Run(0.5f);
  EXPECT_TRUE(Lists().AwaitingIds.Contains(802));
  EXPECT_EQ(GameRun::TextOf("MessageLine/Line"), "Request sent");
  EXPECT_THAT(test::ScreenFaults(), testing::IsEmpty());
  // The message is only shown for a short time and has to disappear without any input.
  game.Run(4);
  EXPECT_FALSE(GameRun::Shown("MessageLine/Line"));
}

TEST_F(PlayersRoad, CodeConfirmsTheMailAddress) {
  const PracticePlayer& player = machine.Server.Player();
  player.Client.Change<LoginSettingsComponent>(player.Session(), [](auto& settings) {
    settings.RecoveryUrl = "https://example.com/recovery";  // needed for the advice to enter a mail address
  });
  game.Click("Bar/Settings");
  game.Click("Tabs/Account");
  game.Click("Account/ChangeMail");
  // Reads the state of the button each time, because it follows the text in the field. The window
  // must be open.
  const auto canSend = [] {
    return GameRun::Shown("Address/Field/Send")->GetComponent<Selectable>()->IsInteractable();
  };
  EXPECT_TRUE(GameRun::Shown("Account/Advice"));
  // Two letters are no address, so the button stays locked until the complete address has been
  // filled in.
  platform::Type("me");  // the field already has the focus
  game.Run(0.1f);
  EXPECT_FALSE(canSend());
  Fill("MailPopup/Address", "me@example.com");
  EXPECT_TRUE(canSend());
  game.Click("Address/Field/Send");
  ASSERT_TRUE(Shows("Asking/Notice"));
  EXPECT_FALSE(GameRun::Shown("Account/Advice")) << "the player has followed the advice";
  EXPECT_NE(GameRun::TextOf("Asking/Notice").find("me@example.com"), std::string::npos);
  const auto canSendAgain = [] { return GameRun::Shown("Again/Resend")->GetComponent<Selectable>()->IsInteractable(); };
  // Runs twice because the click on "Resend" has to start the waiting time again. The second round
  // begins with the same locked button as the first.
  for (int codes = 0; codes < 2; ++codes) {
    EXPECT_FALSE(canSendAgain());
    EXPECT_THAT(GameRun::TextOf("Again/Left"), testing::StartsWith("Again in "));
    // Moves the wall clock forward instead of waiting. The step is added to the current time, so
    // the second round also moves forward from where the first one ended.
    Clocks().Wall = WallClock::Now() + 31 * 10'000'000LL;
    game.Run(0.1f);
    EXPECT_TRUE(canSendAgain());
    EXPECT_FALSE(GameRun::Shown("Again/Left"));
    game.Click("Again/Resend");
  }

  // A wrong code must leave the form open, so that the right one can be entered afterwards.
  Fill("Asking/Code", "000000");
  game.Click("Code/Field/Send");
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Done/Notice"));
  // Nine digits are typed, and 123456 remain, which is the code that the chat shows at the end.
  Fill("Asking/Code", "123456789");  // the field cuts the text to the length of a code
  game.Click("Code/Field/Send");
  EXPECT_TRUE(Shows("Done/Notice"));
  game.Click("Closing/Close");
  game.Run(0.5f);
  EXPECT_THAT(GameRun::TextOf("Last/Preview"), testing::HasSubstr("123456"))
      << "the code arrives in the chat, because no mail is sent";
  // The confirmation is checked before and after the user has signed out and in again, so it must
  // be kept by the server and not just by the open session. Until waits for the user of the new
  // session.
  for (int visit = 0; visit < 2; ++visit) {
    ASSERT_TRUE(game.Until([] { return CurrentUser::Entity() != nullptr; }, 300));
    EXPECT_TRUE(CurrentUser::Required().HasComponentOf<MailConfirmedMarker>());
    machine.Server.Player().SignOut();
    game.Run(0.5f);
    machine.Server.Player().SignIn("player");
  }
}

TEST_F(PlayersRoad, NewPasswordCanBeSentAfterARefusal) {
  game.Click("Bar/Settings");
  game.Click("Tabs/Account");
  game.Click("Account/ChangePassword");
  // A reference to the text in the component, so the assignment below changes the key that the
  // form uses. It stays wrong until it is put back near the end of the test.
  std::string& key = IEngine::Select<NodeWith<ServerKeyComponent>>().First().GetComponentOf<ServerKeyComponent>().Text;
  const RsaKey old = RsaKey::Generate();  // the key of a server that has restarted since
  const std::string now = std::exchange(key, Base64::Encode(old.Modulus()) + ":" + Base64::Encode(old.Exponent()));
  // Sent is the total after each attempt. Different entries send nothing, the equal pair raises
  // the total to 1, and the third pair leaves it there.
  const struct {
    const char *First, *Second;
    int Sent;
  } entries[] = {{"swordfish", "swordfis", 0}, {"swordfish", "swordfish", 1}, {"marlin", "marlin", 1}};
  game.Run(0.5f);
  // Typed without a click, which shows that the window gives the focus to its first field.
  platform::Type("carp");
  game.Run(0.5f);
  EXPECT_EQ(GameRun::Shown("PasswordPopup/Password")->GetComponentInChildren<InputField>()->Text(), "carp");
  for (auto [first, second, sent] : entries) {
    Fill("PasswordPopup/Password", first);
    Fill("PasswordPopup/Repeat", second);
    game.Click("Repeat/Field/Send");
    game.Run(0.5f);
    EXPECT_EQ(CrowdDesk::Latest->Passwords, sent);
    // The hash must not stay on the user, whether the attempt was sent or not.
    EXPECT_FALSE(CurrentUser::Required().HasComponentOf<PasswordHashComponent>());
  }
  Fill("PasswordPopup/Password", "typed only");
  FormReplyEvent late;  // answers a form that is already closed
  late.Success = true;
  CurrentUser::Required().ScheduleEvent(late);
  game.Run(0.5f);
  // The field is kept before the window closes, because Shown would no longer find it. Its text
  // must be gone after closing, even though a late success had arrived.
  const auto field = GameRun::Shown("PasswordPopup/Password")->GetComponentInChildren<InputField>();
  game.Click("PasswordPopup/Close");
  game.Run(0.5f);
  EXPECT_EQ(field->Text(), "");

  // With the right key back in place, the same form must now succeed and close by itself. The
  // earlier refusals must not have locked it.
  key = now;
  game.Click("Account/ChangePassword");
  Fill("PasswordPopup/Password", "goldfish");
  Fill("PasswordPopup/Repeat", "goldfish");
  game.Click("Repeat/Field/Send");
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("PasswordPopup"));
}

TEST_F(PlayersRoad, ProfileShowsTheStatisticsOfTheUser) {
  game.Click("Bar/Players");
  game.Click("People/MyProfile");
  game.Run(0.5f);
  EXPECT_THAT(GameRun::TextOf("StatsLine/Stats"), testing::HasSubstr("7"));
  // EndsWith pins the whole number, while the other checks accept their digits anywhere in the
  // text.
  EXPECT_THAT(GameRun::TextOf("Profile/Balance"), testing::EndsWith(": 14"));
  EXPECT_THAT(GameRun::TextOf("Profile/Battles"), testing::HasSubstr("12"));
  EXPECT_THAT(GameRun::TextOf("Level/Points"), testing::HasSubstr("6,000"));
}

TEST_F(PlayersRoad, ProfileClosesWhenTheServerOpensARoom) {
  game.Click("Level/Profile");
  game.Run(0.5f);
  ASSERT_TRUE(GameRun::Shown("Popups/Profile"));
  constexpr EntityId duel = 881;
  ServerClient& server = machine.Server.Player().Client;
  // Handed directly to the handler on the server, as if the client had chosen the entry. The user
  // does not click, so the profile is still open when the room list arrives.
  server.OnEvent(*Make<TimedEntryChoiceEvent>(), {server.Get(duel).Share()});
  game.Run(1.5f);
  EXPECT_TRUE(GameRun::Shown("Screens/RoomList"));
  EXPECT_FALSE(GameRun::Shown("Popups/Profile"));
}

TEST_F(PlayersRoad, SearchByNumberShowsThePlaceInTheRanking) {
  game.Click("Bar/Players");
  Fill("People/Find", "nobody");
  EXPECT_FALSE(GameRun::Shown("Find/Field/Send")->GetComponent<Button>()->Interactable());
  // The reply carries a result that the enum of the client does not name. The hint must stay empty
  // instead of showing the text of another result.
  machine.Server.Player().Client.Send(Make<NameQueryReplyEvent>([](auto& reply) {
                                        reply.Name = "nobody";
                                        reply.Result = static_cast<NameQueryResult>(200);  // from a newer server
                                      }),
                                      {&machine.Server.Player().User()});
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Find/Field/Hint"), "");
  // The "#" makes it a search by number. It selects the player and shows the list from there on,
  // so 802, who is placed higher, is not loaded.
  Fill("People/Find", "#803");
  game.Click("Find/Field/Send");
  game.Run(1);
  EXPECT_EQ(CurrentUser::Required().GetComponentOf<SelectedEntryComponent>().SelectedId, 803);
  EXPECT_THAT(Ranking(), ElementsAre("Comet", "player", "Drifter", "Ember"))
      << "the places of these players are unknown";
  EXPECT_FALSE(EntityLookup::HasEntity(802));
  // Typing a name is enough to load the others, as no button is pressed before the check. The
  // refresh then restores the full list of six.
  Fill("People/Find", "badger");
  EXPECT_TRUE(EntityLookup::HasEntity(802)) << "the search by name needs all players";
  game.Click("Paging/Refresh");
  game.Run(1);
  EXPECT_EQ(Ranking().size(), 6u);
}

TEST_F(PlayersRoad, SearchByNameShowsThePlaceInTheRanking) {
  game.Click("Bar/Players");
  game.Run(1);
  const struct {
    const char* Name;
    float Wait;  // seconds until Return is pressed; 0: the button is clicked
    EntityId Id;
  } searches[] = {{"comet", 0, 803}, {"Ember", 1.5f, 805}, {"badger", 0.1f, 802}};
  // The three cases differ in when the search is started: by the button after the usual wait, by
  // Return after the same wait, and by Return almost at once. In the last case the list cannot be
  // complete yet, so it gets two seconds afterwards instead of one.
  for (auto [name, wait, id] : searches) {
    Click(GameRun::Shown("Find/Field"));
    game.Run(0.1f);
    platform::Type(name);
    game.Run(wait > 0 ? wait : 1.5f);
    wait > 0 ? platform::Tap(KeyCode::Return) : game.Click("Find/Field/Send");
    game.Run(wait > 1 ? 1 : 2);
    EXPECT_EQ(CurrentUser::Required().GetComponentOf<SelectedEntryComponent>().SelectedId, id);
  }
}

TEST_F(PlayersRoad, RewardsListTheContentsOfACrate) {
  RewardsReceivedEvent rewards;
  // One item comes once and the other three times. The label for the name holds "Tracers x"
  // without the 3, so the number must be shown elsewhere in the row.
  rewards.Items = {{.EntityId = 106, .Count = 1}, {.EntityId = 108, .Count = 3}};
  CurrentUser::Required().ScheduleEvent(rewards);
  game.Run(2);
  std::vector<std::string> rows;
  for (auto& row : GameRun::Shown("Received")->GetComponentsInChildren<RewardRowView>())
    rows.push_back(row->Name->Content());
  EXPECT_THAT(rows, ElementsAre("Forest", "Tracers x"));
}

TEST_F(PlayersRoad, TakenNameCannotBeBought) {
  game.Click("Bar/Settings");
  game.Click("Tabs/Account");
  EXPECT_TRUE(GameRun::Shown("Account/NameRules")) << "the practice server has a page with rules";
  game.Click("Account/ChangeName");
  // A name in use is refused while it is typed, before anything can be bought. A free name must
  // clear the message again.
  Fill("Form/Name", "falcon");
  EXPECT_FALSE(GameRun::Shown("Form/Buy")->GetComponent<Button>()->Interactable());
  EXPECT_EQ(GameRun::TextOf("Name/Refusal"), "This name is taken.");
  Fill("Form/Name", "Quokka");
  EXPECT_EQ(GameRun::TextOf("Name/Refusal"), "");
  // Closes the window with a text in the field, which the next opening must not show.
  game.Click("NamePopup/Close");
  game.Run(0.5f);
  game.Click("Account/ChangeName");
  EXPECT_EQ(GameRun::Shown("Form/Name")->GetComponent<InputField>()->Text(), "")
      << "the field is empty when the window opens again";
  Fill("Form/Name", "Quokka");
  game.Click("Form/Buy");
  game.Run(1);
  EXPECT_EQ(GameRun::TextOf("Account/Name"), "Quokka");
  EXPECT_NE(GameRun::TextOf("NamePopup/Message").find("Quokka"), std::string::npos);
  game.Click("NamePopup/Close");
  game.Run(0.5f);
  // After a change the same button must open the lock window with the waiting time instead of the
  // form.
  game.Click("Account/ChangeName");
  EXPECT_EQ(GameRun::TextOf("NameLockPopup/Text").find("7 days") != std::string::npos, true);
  // Checked at the end, so the price must have been taken exactly once, for the one purchase that
  // was made.
  EXPECT_EQ(CurrentUser::Required().GetComponentOf<SecondaryBalanceComponent>().Amount, 200);
}

TEST_F(PlayersRoad, PlayerReturnsHomeAfterTheBattleOfARoom) {
  BattleRoomRequestEvent request;
  request.Settings = {.Mode = BattleModeKind::Teams, .MapEntityId = 600, .PrimaryLimit = 4, .SecondaryLimit = 10};
  // Goes to the form directly and schedules its event, so this test does not depend on the fields
  // of the form.
  ScreenStateManager::Instance()->GoToState(ScreenState::RoomForm, false);
  CurrentUser::Required().ScheduleEvent(request);
  ASSERT_TRUE(Shows("Actions/Start"));
  EXPECT_EQ(GameRun::TextOf("Settings/Time/Value"), "10 min");
  EXPECT_EQ(GameRun::TextOf("State"), "Leader");
  EXPECT_EQ(GameRun::TextOf("Rows/Content/MemberState (copy)/Name"),
            CurrentUser::Required().GetComponentOf<NameTextComponent>().Text);
  EXPECT_EQ(GameRun::Shown("MemberState (copy)")->GetComponent<RectTransform>()->Rect().Height, 28);
  EXPECT_TRUE(GameRun::Shown("Corner/InRoom"));

  // Comes right after the button has appeared, like the rest of a double click on the previous
  // button. It must not start the battle, while the click a second later must.
  platform::Click(GameRun::Shown("Actions/Start"));
  game.Run(1);
  ASSERT_TRUE(GameRun::Shown("Actions/Start")) << "the second half of a double click is ignored";
  game.Click("Actions/Start");
  ASSERT_TRUE(game.Until([] { return !GameRun::Shown("Bar/Home"); }));
  // The battle must have started before the clock is moved, otherwise the added time would not
  // count for it.
  ASSERT_TRUE(game.Until([] { return !IEngine::Select<NodeWith<BattleStartedComponent>>().empty(); }));
  // 600 seconds are the 10 minutes set as the limit of the room, so the battle is over without
  // being played.
  machine.Now += 600;
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Result/BestPlayer") != nullptr; }));
  game.Run(1);
  EXPECT_NE(GameRun::TextOf("BestPlayer/Card/Body/Name/Text"), "");
  EXPECT_TRUE(GameRun::Shown("Left/Vehicle/Picture")->GetComponent<RawImage>()->Texture());
  ASSERT_TRUE(Shows("Result/Earnings"));
  // Kept for the check after the result has closed: the studio holds one vehicle during the result
  // and none once the player is home.
  const auto studio = Object::FindObjectOfType<VehiclePreviewRenderer>()->PreviewRoot;
  EXPECT_EQ(studio->ChildCount(), 1);
  game.Click("Buttons/Leave");
  // The place where the leave button was may now belong to the home screen. The click comes at
  // once and must not start a battle.
  platform::Click(GameRun::Shown("Home/Play"));  // the second click of a double click
  game.Run(0.5f);
  ASSERT_TRUE(GameRun::Shown("Home/Play"));
  EXPECT_EQ(studio->ChildCount(), 0);
  EXPECT_FALSE(CurrentUser::Required().HasComponentOf<ResultComponent>());
}

}  // namespace
}  // namespace game
