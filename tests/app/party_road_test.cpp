#include <gmock/gmock.h>

#include "account/notices/request_events.h"
#include "app/game_run.h"
#include "app/practice/practice_desk.h"
#include "menus/play/battle_search.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "menus/rooms/battle_room_settings.h"
#include "model/battle/battle_presence.h"

namespace game {
namespace {

using test::GameRun;

/// Lets others invite the player into their parties, takes him in, and lets him go again.
class PartyDesk : public PracticeDesk {
 public:
  static constexpr EntityId Leader = 910, Party = 911;
  static inline PartyDesk* Latest = nullptr;
  std::vector<std::string> Heard;

  explicit PartyDesk(PracticePlayer& player) : PracticeDesk(player) { Latest = this; }

  void Open() {
    Answer<RequestAnswerEvent>([this](auto& answer, auto&) {
      Heard.push_back(FormatText("{0} {1}", answer.Accepted ? "joins" : "declines", answer.Ids.at(0)));
      if (answer.Accepted) Join();
    });
    Answer<ActionForwardEvent>([this](auto&, auto&) { Leave(); });
  }

  void Invite(EntityId asker, const std::string& name) {
    auto invitation = Make<InviteEvent>();
    invitation->Ids = {asker, Party};
    invitation->Name = name;
    Client.Send(invitation, {&Player.User()});
  }
  void Busy(bool isBusy) {
    ServerEntity& leader = Client.Get(Leader);
    isBusy ? Client.Add(leader, Make<PanelBlockMarker>()) : Client.Remove<PanelBlockMarker>(leader);
  }

 private:
  void Join() {
    Player.Share(Leader, "leader", {});
    Player.Share(Party, "party", {Make<PartyMarker>(), Make<UnlockedMarkerComponent>()});
    Client.Add(Player.User(), Make<PartyMemberMarker>());
    Client.Add(Player.User(), Make<PartySizeComponent>([](auto& size) { size.Current = 2, size.Max = 4; }));
    Client.Add(Player.User(), Make<PanelLeaderComponent>([&](auto& link) {
                 link.Leader = std::make_shared<ServerEntity>(Leader);  // travels as its id
               }));
    Client.Send(Make<PartyJoinedEvent>(), {&Player.User()});
  }
  void Leave() {
    Client.Remove<PanelLeaderComponent>(Player.User());
    Client.Remove<PartySizeComponent>(Player.User());
    Client.Remove<PartyMemberMarker>(Player.User());
    Client.Unshare(Party);
    Client.Unshare(Leader);
  }
};
PRACTICE_DESK(94, PartyDesk);

class PartyRoad : public testing::Test {
 protected:
  PartyRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    game.Run(2);
  }
  bool Shows(std::string_view path, bool shown = true) {
    return game.Until([&] { return static_cast<bool>(GameRun::Shown(path)) == shown; }, 300);
  }
  void AskForARoom() {
    for (const char* button : {"Bar/Battle", "Rooms/New", "Value/Create"}) game.Click(button);
    game.Run(0.5f);
  }

  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(PartyRoad, AnInvitedPlayerFollowsTheLeaderUntilHeLeaves) {
  PartyDesk& server = *PartyDesk::Latest;
  server.Open();
  server.Invite(912, "Badger");
  ASSERT_TRUE(Shows("Answers/Decline"));
  game.Click("Answers/Decline");
  EXPECT_TRUE(Shows("Answers/Decline", false));
  server.Invite(PartyDesk::Leader, "Anvil");
  game.Click("Answers/Accept");
  EXPECT_THAT(server.Heard, testing::ElementsAre("declines 912", "joins 910"));
  ASSERT_TRUE(Shows("PartyActions (copy)/Leave"));
  EXPECT_TRUE(Shows("Answers/Accept", false));

  EXPECT_TRUE(Shows("PlayPanel/Buttons/Party"));
  server.Busy(true);
  EXPECT_TRUE(Shows("PlayPanel/Buttons/Party", false));
  server.Busy(false);
  EXPECT_TRUE(Shows("PlayPanel/Buttons/Party"));
  AskForARoom();
  EXPECT_EQ(GameRun::TextOf("Room/Message"), "Only the leader of your party can open a room");

  game.Click("Bar/Home");
  game.Click("PartyActions (copy)/Leave");
  EXPECT_TRUE(Shows("PartyActions (copy)", false));
  EXPECT_TRUE(Shows("PlayPanel/Buttons/Party", false));
  AskForARoom();
  EXPECT_TRUE(GameRun::Shown("Roster"));
}

}  // namespace
}  // namespace game
