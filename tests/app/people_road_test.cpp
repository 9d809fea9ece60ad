// Tests what a whole game shows of another person. This person is connected to the server, but has no game.

#include <gtest/gtest.h>

#include "account/chat/chat_message.h"
#include "game_run.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friend_rows.h"
#include "menus/ranking/leaderboard_rows.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/party_events.h"
#include "net/connection/net_socket.h"
#include "platform/ui/text.h"
#include "practice/practice_party.h"
#include "practice/practice_players.h"
#include "ui/text/text_label_adapter.h"

namespace game {
namespace {

using test::GameRun;

/// Gives the test access to the player who has connected last.
class LatestDesk : public PracticeDesk {
 public:
  // Set by the constructor below, so it changes whenever another player connects. The fixture uses
  // this change to learn that its own connection has arrived.
  static inline PracticePlayer* Latest = nullptr;
  explicit LatestDesk(PracticePlayer& player) : PracticeDesk(player) { Latest = &player; }
};
// The tests never construct a LatestDesk themselves. This line makes the practice server build one
// for each player.
PRACTICE_DESK(95, LatestDesk);

class PeopleRoad : public testing::Test {
 protected:
  // Starts the game first and keeps its player in own, then opens a bare connection to the same
  // server. The order matters, because Latest holds only one player: after the second connection
  // it points to Fox.
  PeopleRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    game.Run(2);
    own = LatestDesk::Latest;
    line.Connect("127.0.0.1", machine.Server.Port(), [] {});
    // A bare socket has no game that serves it, so it is polled here while the game, and with it
    // the server, goes on. The loop ends when Latest is no longer the player of the game.
    EXPECT_TRUE(game.Until([&] {
      line.Poll();
      return LatestDesk::Latest != own;
    }));
    fox = LatestDesk::Latest;
    fox->SignIn("Fox");
    // Each client sees other people under ids of their own, so the user has to be shared with Fox
    // before Fox can name him as the target of an event.
    user = own->Account->IdForOthers();
    PracticeOthers::Of(*fox).Share(user);
    game.Run(1.5f);
  }

  // Acts for Fox by handing an event straight to the handler of his client on the server, without
  // sending it over the line. The id must be one that Fox's client knows. The wait afterwards lets
  // the effect reach the game of the user.
  template <class E>
  void Say(EntityId to, const std::function<void(E&)>& fill = {}) {
    const auto event = Make<E>(fill);
    fox->Client.OnEvent(*event, {fox->Client.Get(to).Share()});
    game.Run(1.5f);
  }
  bool Shows(std::string_view path) {
    return game.Until([&] { return GameRun::Shown(path) != nullptr; }, 300);
  }

  // The socket and the game both use the server inside the machine, so the machine is declared
  // first and outlives them.
  test::PracticeMachine machine;
  GameRun game{machine};
  TcpSocket line;
  PracticePlayer *own = nullptr, *fox = nullptr;  // the game's player, and the other person
  EntityId user = 0;                              // id of the game's player in Fox's menu
};

TEST_F(PeopleRoad, AnotherPersonIsAFriendAndTalks) {
  // Fox sends the request to his own user entity and names the other person inside the event.
  // PracticePlayer::UserId therefore means Fox here, while the field user means the player of the
  // game.
  Say<EntryRequestEvent>(PracticePlayer::UserId,
                         [this](auto& request) { request.Entity = fox->Client.Get(user).Share(); });
  game.Click("Bar/Players");
  game.Run(1);
  // The opposite direction of the id in the fixture: under this one the game of the user knows
  // Fox.
  const EntityId id = fox->Account->IdForOthers();
  ASSERT_TRUE(EntityLookup::HasEntity(id));
  EXPECT_NE(EntityLookup::GetEntityById(id).GetComponentOf<OrderedEntryView>().NameText->Content().find("Fox"),
            std::string::npos);
  game.Look("ranking-with-fox");
  for (const char* button : {"People/Friends", "Tabs/Requests"}) game.Click(button);
  game.Run(0.5f);
  game.Look("request-of-fox");
  // The practice server has requests of its own, so the row must be found by name. Accepting the
  // first row could answer somebody else.
  for (const auto& row : Object::FindObjectsOfType<EntryRowLinks>()) {
    if (row->NameLabel->Primary->Content() == "Fox")
      platform::Click(row->GetTransform()->Find("Actions/Answer/Accept")->GetGameObject());
  }
  game.Run(1);
  // Asks on Fox's side, which shows that the friendship has reached the server and not just the
  // list of the user.
  EXPECT_TRUE(PracticeOthers::Of(*fox).IsFriend(user));
  platform::Tap(KeyCode::Escape);
  game.Run(0.5f);
  game.Click("Bar/Home");
  Say<ChatPost>(500, [](auto& post) { post.Text = "Hello from Fox"; });
  EXPECT_NE(GameRun::TextOf("Last/Preview").find("Hello from Fox"), std::string::npos);
}

TEST_F(PeopleRoad, AnotherPersonLeadsThePartyIntoABattle) {
  Say<EntryInviteEvent>(user);
  ASSERT_TRUE(Shows("Answers/Accept"));
  game.Click("Answers/Accept");
  ASSERT_TRUE(Shows("PartyActions (copy)/Leave"));
  game.Look("party-of-fox");
  // Only Fox enters on his own. The user has to be called and to accept, and the last check then
  // compares the battles of both.
  fox->EnterBattle({});
  ASSERT_TRUE(Shows("Invitation/Accept"));
  game.Click("Invitation/Accept");
  EXPECT_TRUE(game.Until([&] { return own->IsInBattle() && !GameRun::Shown("Bar/Home"); }, 300));
  EXPECT_EQ(own->Battle(), fox->Battle());
}

TEST_F(PeopleRoad, NewRulesOfARoomDoNotCallTheGuestBack) {
  // Sends the whole settings each time and changes only the minutes. The same event opens the room
  // at the first call and changes its rules at the later ones.
  const auto setTime = [this](int minutes) {
    Say<BattleRoomRequestEvent>(PracticePlayer::UserId, [=](auto& request) {
      request.Settings = {.Mode = BattleModeKind::Teams, .PrimaryLimit = 4, .SecondaryLimit = minutes};
    });
  };
  setTime(10);
  Say<EntryActionRequest>(PracticePlayer::UserId, [this](auto& request) { request.Target = user; });
  game.Click("Answers/Accept");
  ASSERT_TRUE(Shows("Roster"));
  game.Click("Bar/Garage");
  // The guest is in the garage at this moment. The new time must not open the roster, but must be
  // there when the guest returns: 20 minutes, then 5 while the room is visible.
  setTime(20);
  EXPECT_FALSE(GameRun::Shown("Roster"));
  game.Click("Bar/Home");
  game.Click("Corner/InRoom");
  EXPECT_EQ(GameRun::TextOf("Settings/Time/Value"), "20 min");
  setTime(5);
  EXPECT_EQ(GameRun::TextOf("Settings/Time/Value"), "5 min");
}

}  // namespace
}  // namespace game
