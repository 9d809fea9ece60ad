/*
 * Plays chat conversations through the real windows, with clicks and typed keys, against a
 * practice server that answers. The tests cover the chat of a room, commands and channels in the
 * menu, the trainer's banner, messages during a battle, and the silence after too many messages.
 * The fixture first brings the game to the home screen, and each test starts from there. Answers
 * need game time, so a run stands between typing and checking.
 */
#include <gmock/gmock.h>

#include "account/chat/battle_chat.h"
#include "account/chat/chat_log.h"
#include "account/chat/chat_text_box.h"
#include "app/game_run.h"
#include "battle/vehicle/vehicle_state.h"
#include "menus/competitions/timed_entries_panel.h"
#include "platform/machine/testing.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "practice/practice_player.h"

namespace game {
namespace {

using test::GameRun;
using testing::ElementsAre;

class ChatRoad : public testing::Test {
 protected:
  // A constructor cannot use ASSERT, which returns from its function, so a failed start is only
  // recorded and the test still goes on.
  ChatRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    game.Run(2);
  }

  // The field must be visible. It is activated first so that it receives the keys, and the "\r" at
  // the end sends the text.
  void Say(std::string_view field, std::string_view text) {
    GameRun::Shown(field)->GetComponent<InputField>()->ActivateInputField();
    Type(std::string(text) + "\r");
    game.Run(0.1f);
  }
  /// Returns the lines of the chat window, without the times.
  static std::vector<std::string> Lines() {
    std::vector<std::string> lines;
    for (const auto& line : Object::FindObjectOfType<ChatLog>()->Lines)
      lines.push_back(line->Message->SenderName + ": " + line->Message->Text);
    return lines;
  }

  // The machine is declared before the game, which is built on it, and so also outlives it.
  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(ChatRoad, MembersOfARoomTalkInTheRoom) {
  game.Click("Bar/Battle");
  game.Click("Rooms/List");
  game.Click("Content/Card");
  Click(GameRun::Shown("RoomList/Rooms")->GetComponent<TimedEntriesPanel>()->JoinButton->GetGameObject());
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Roster/ChatInput") != nullptr; }, 300));
  game.Run(0.5f);
  EXPECT_THAT(Lines(), ElementsAre("Badger: Are you ready?"));
  Say("Roster/ChatInput", "yes");
  // Leaves time for the sent line to come back from the server and for the answer to follow it.
  game.Run(1.5f);
  EXPECT_THAT(Lines(), ElementsAre("Badger: Are you ready?", "player: yes", "Badger: All right"));
  game.Look("room-chat");
  game.Click("Choice/Leave");
  game.Run(0.5f);
  // Looks only for the player's own line, because the window may show another channel once the
  // room is closed.
  EXPECT_THAT(Lines(), testing::Not(testing::Contains("player: yes"))) << "the channel closes with the room";
}

TEST_F(ChatRoad, CommandsOpenTalksAndChannels) {
  game.Click("Chat/Open");
  EXPECT_THAT(Lines(), ElementsAre(testing::HasSubstr("/talk Anvil")));
  game.Look("chat-welcome");
  // The name is typed in lower case although the title shows "Anvil", so names are matched without
  // regard to case.
  Say("InputArea/Input", "/talk anvil");
  game.Run(0.5f);
  EXPECT_THAT(GameRun::TextOf("Header/Title"), testing::HasSubstr("Anvil"));
  Say("InputArea/Input", "/join general");
  EXPECT_EQ(GameRun::TextOf("Header/Title"), "General");
  EXPECT_EQ(Lines().size(), 2u);
  Say("InputArea/Input", "/clear");
  EXPECT_THAT(Lines(), testing::IsEmpty());
}

TEST_F(ChatRoad, BannerOpensATalkWithTheTrainerAndTheRules) {
  const auto isShown = [] { return GameRun::TextOf("Banner (copy)/Texts/Title").ends_with("trainer"); };
  // Waits for one particular title, so a banner with other text does not end the wait.
  ASSERT_TRUE(game.Until(isShown));
  platform::Click(GameRun::Shown("Banner (copy)"));
  EXPECT_TRUE(game.Until([] { return Object::FindObjectOfType<ChatLog>()->IsOpen(); }, 30));
  EXPECT_THAT(GameRun::TextOf("Header/Title"), testing::HasSubstr("Trainer"));
  game.Run(0.5f);
  EXPECT_TRUE(GameRun::Shown("NewRules/Close"));
  game.Look("rules-of-the-trainer");
  Tap(KeyCode::Escape);
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("NewRules"));
}

TEST_F(ChatRoad, FriendsAndTeamMatesReachThePlayerInABattle) {
  game.Click("Chat/Open");
  Say("InputArea/Input", "/talk Anvil");
  game.Run(0.5f);
  // Sent just before the battle begins, so that the answer has to reach the player there.
  Say("InputArea/Input", "are you there?");
  machine.Server.Player().EnterBattle();
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Chat/OtherChannels") != nullptr; }));
  game.Run(1);
  EXPECT_THAT(GameRun::TextOf("History/Open/Collapsed/Last/Preview"), testing::HasSubstr("Anvil"));
  game.Look("message-in-battle");

  ASSERT_TRUE(game.Until([] { return !IEngine::Select<NodeWith<DriveInputComponent>>().empty(); }));
  const auto opacity = [] { return GameRun::Shown("Chat/OtherChannels")->GetComponent<CanvasGroup>()->Alpha; };
  // The message must still be fully visible after 5 more seconds and gone after 20.
  game.Run(5);
  EXPECT_EQ(opacity(), 1);
  game.Run(15);
  EXPECT_EQ(opacity(), 0) << "the message disappears like messages of the battle";
  Tap(KeyCode::Return);
  game.Run(0.2f);
  EXPECT_EQ(opacity(), 1) << "the player is typing";
  // Return has already opened the input. Choosing the channel with Mode 1 directs the text there,
  // and "help" is then typed without Say, which would look for a field of the menu.
  for (const auto& button : Object::FindObjectsOfType<ChatEntityButton>()) {
    if (button->Entity->GetComponentOf<ChatChannelType>().Mode == 1) button->Choose();
  }
  Type("help\r");
  game.Run(2.5f);
  std::vector<std::string> rows;
  for (const auto& row : Object::FindObjectsOfType<ChatTextBox>()) rows.push_back(row->Message->Content());
  // A superset is enough, since other messages may stand between the two.
  EXPECT_THAT(rows, testing::IsSupersetOf({"help", "All right"}));
  game.Look("private-answer");
}

TEST_F(ChatRoad, ServerSilencesAPlayerWhoFloodsTheChat) {
  game.Click("Chat/Open");
  // Say runs the game for only 0.1 seconds, so six equal messages go out in little more than half
  // a second.
  for (int i = 0; i < 6; ++i) Say("InputArea/Input", "buy");
  EXPECT_EQ(GameRun::TextOf("InputArea/Silenced"), "You cannot write at the moment.");
  game.Look("chat-silenced");
  // The silence ends by itself: after 30 seconds the input is back in place.
  game.Run(30);
  EXPECT_TRUE(GameRun::Shown("InputArea/Input"));
}

}  // namespace
}  // namespace game
