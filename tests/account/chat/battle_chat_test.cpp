/*
 * Plays the chat of the battle HUD with keys, focus changes and messages, and checks what the
 * player sees and can still control. The fixture adds to the battle panels a way to send a message
 * to the battle entity and to read the rows of the log. A test changes something, lets a frame or
 * some seconds pass where the widgets need it, and then looks at them. The cases go from blocked
 * controls through channels and colours to the size and fading of the log.
 */
#include "account/chat/battle_chat.h"

#include <gtest/gtest.h>

#include "account/chat/chat_panel.h"
#include "account/chat/chat_rows.h"
#include "account/chat/chat_text_box.h"
#include "battle/hud/battle_panels.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/messages/message_presenter.h"
#include "battle/hud/score/battle_outcome.h"
#include "framework/entity.h"
#include "model/groups.h"
#include "model/user/block_list.h"
#include "model/user/current_user.h"
#include "platform/machine/input.h"
#include "platform/machine/screen.h"
#include "platform/ui/rect_transform.h"
#include "services/loop/frame_tickers.h"

namespace game {
namespace {

class BattleChatTest : public BattlePanels {
 protected:
  bool IsTyping() { return Widget<BattleChatView>().Root->ActiveSelf(); }
  // The change runs after text and sender are set and before sending, so a test can turn a plain
  // message into a group, private or system one.
  void Say(IEntity& sender, const std::string& text, const std::function<void(BattleChatMessageEvent&)>& change = {}) {
    BattleChatMessageEvent message;
    message.Text = text;
    message.Sender = sender.Id();
    if (change) change(message);
    Send(battle, message);
  }
  std::vector<Ref<ChatTextBox>> Rows() { return Display->GetComponentsInChildren<ChatTextBox>(); }
};

TEST_F(BattleChatTest, TypingBlocksTheControlsUntilTheChatCloses) {
  // The passes also vary the opening key: pass 0 opens and closes with Return, pass 3 opens with T
  // and closes with a click.
  const std::function<void()> waysOut[] = {[&] { Tap(KeyCode::Return); }, [&] { Tap(KeyCode::KeypadEnter); },
                                           [&] { Tap(KeyCode::Escape); }, [&] { Tap(KeyCode::Mouse0); }};
  for (int way = 0; way < 4; ++way) {
    SCOPED_TRACE(way);
    Tap(way % 2 ? KeyCode::T : KeyCode::Return);
    Frame();
    ASSERT_TRUE(IsTyping());
    EXPECT_FALSE(Widget<HudMessagePresenter>().Blocks.empty()) << "the chat needs the cursor";
    EXPECT_FALSE(Drives());
    EXPECT_FALSE(Looks());
    waysOut[way]();
    Run(0.1f);
    EXPECT_FALSE(IsTyping());
    EXPECT_TRUE(Widget<HudMessagePresenter>().Blocks.empty());
    // Escape is one of the ways out, and the same press must not also bring up the question
    // whether to leave.
    EXPECT_FALSE(Dialog().IsActiveAndEnabled());
    EXPECT_TRUE(Drives());
    EXPECT_TRUE(Looks());
  }
}

TEST_F(BattleChatTest, MouseSteersAgainAfterTheFreeCursorKeyIsReleased) {
  // Alt is held during the whole typing. Its release comes after the chat has closed and must
  // still give the mouse back.
  Press(KeyCode::LeftAlt);
  Frame();
  Tap(KeyCode::T);
  Tap(KeyCode::Escape);
  Release(KeyCode::LeftAlt);
  Frame();
  EXPECT_TRUE(Looks());
}

TEST_F(BattleChatTest, MouseDoesNotSteerWhileThePlayerTypes) {
  Press(KeyCode::LeftAlt);
  Frame();
  Tap(KeyCode::T);
  // The reverse order: Alt is released while the chat is open, and this must not end the block
  // that the chat holds.
  Release(KeyCode::LeftAlt);
  Frame();
  EXPECT_FALSE(Looks());
  IEntity& vehicle = *IEngine::NodesOfType<HudNodes::OwnVehicle>()[0].Entity;
  vehicle.RemoveComponentOf<PartsShownMarker>();  // the vehicle is destroyed and appears again
  vehicle.AddComponentOf<PartsShownMarker>();
  EXPECT_FALSE(Looks());
  Tap(KeyCode::Escape);
  EXPECT_TRUE(Looks());
}

TEST_F(BattleChatTest, TypingContinuesWhenTheWindowGetsTheFocusBack) {
  Tap(KeyCode::T);
  Frame();
  Widget<BattleChatView>().Field->SetText("wait for");
  // Losing the focus and getting it back must both leave the chat open and the draft untouched.
  for (bool hasFocus : {false, true}) {
    FrameTicker::BroadcastFocus(hasFocus);
    Run(0.1f);
  }
  EXPECT_TRUE(IsTyping());
  EXPECT_FALSE(Drives());
  EXPECT_EQ(Widget<BattleChatView>().InputText(), "wait for");

  // The dialog takes precedence over typing, so it closes the chat instead of waiting behind it.
  Send(me, LeaveQuestionEvent());  // the server asks whether the player wants to leave
  Frame();
  EXPECT_TRUE(Dialog().IsActiveAndEnabled());
  EXPECT_FALSE(IsTyping());
}

TEST_F(BattleChatTest, BackKeyClosesTheHistoryBeforeItAsksToLeave) {
  Widget<ChatLog>().Open();
  // One press closes one layer: the first only the history, the second finds nothing open and
  // asks.
  Tap(KeyCode::Escape);
  EXPECT_FALSE(Widget<ChatLog>().IsOpen() || Dialog().IsActiveAndEnabled());
  Tap(KeyCode::Escape);
  EXPECT_TRUE(Dialog().IsActiveAndEnabled());
}

TEST_F(BattleChatTest, SelectedChannelColoursThePromptUntilItIsRemoved) {
  IEntity &all = Entity<ChatChannelType>(), &team = Entity();
  team.AddComponentOf<ChatChannelType>([](auto& type) { type.Mode = 1; });
  const ChatPanel& panel = Widget<ChatPanel>();
  // A channel is selected without any choice of the player, so there is one to write to from the
  // beginning.
  EXPECT_TRUE(all.HasComponentOf<ChatChannelSelected>());

  team.GetComponentOf<ChatEntityButton>().Choose();
  EXPECT_FALSE(all.HasComponentOf<ChatChannelSelected>());
  EXPECT_EQ(panel.NameText->Content(), "[hudChatGroup]");
  EXPECT_EQ(panel.Tint(), panel.ColorA);
  EXPECT_EQ(panel.BackgroundColor().A, 0.4f);
  // Deleting the selected channel must hand the selection back, or the prompt would go on naming a
  // channel that is gone.
  World().DeleteEntity(team);
  EXPECT_TRUE(all.HasComponentOf<ChatChannelSelected>());
  EXPECT_EQ(panel.NameText->Content(), "[hudChatAll]");
}

TEST_F(BattleChatTest, RowsAreColouredBySideAndBlockedPlayersAreIgnored) {
  const ChatLogPalette& palette = Widget<ChatLogPalette>();
  // Six messages give four rows. "psst" is addressed to someone other than the player, and
  // "unheard" comes after its sender was blocked. "notice" has the same sender but is a system
  // message, which the block does not stop.
  Say(me, "go");
  Say(enemy, "no", [](auto& message) { message.IsGroup = true; });
  Say(enemy, "psst", [&](auto& message) { message.Addressee = enemy.Id(); });
  Say(enemy, "you", [&](auto& message) { message.Addressee = me.Id(); });
  IEntity& user = Entity<CurrentUserComponent>();
  // The block list holds the key of the player's group, not the id of the entity that sends.
  user.AddComponentOf<BlockListComponent>().Ids.Add(enemy.GetComponentOf<PlayerGroupComponent>().Key);
  Say(enemy, "unheard");
  Say(enemy, "notice", [](auto& message) { message.IsSystem = true; });

  auto rows = Rows();
  ASSERT_EQ(rows.size(), 4u);
  EXPECT_EQ(rows[0]->Text->Content() + rows[0]->Message->Content(), "Me: go");
  EXPECT_EQ(rows[0]->Text->Color(), palette.OwnName);
  EXPECT_EQ(rows[1]->Text->Color(), palette.EnemyName);
  EXPECT_EQ(rows[1]->Message->Color(), palette.EnemyGroupMessage);
  EXPECT_EQ(rows[2]->Text->Content() + rows[2]->Message->Content(), "Bob: you");
  EXPECT_EQ(rows[3]->Text->Content() + rows[3]->Message->Content(), "notice");
}

TEST_F(BattleChatTest, SpectatorsSeeTheMessagesOfPlayers) {
  const ChatLogPalette& palette = Widget<ChatLogPalette>();
  // Without a local player no side is the own one. The colour then depends on the relation: none
  // is neutral, 1 is the enemy colour and 2 the own colour.
  me.RemoveComponentOf<LocalPlayerComponent>();
  Say(me, "go");
  for (std::uint8_t relation : {1, 2}) {
    enemy.AddComponentOf<ChatRelationComponent>([=](auto& stored) { stored.Relation = relation; });
    Say(enemy, "no");
    enemy.RemoveComponentOf<ChatRelationComponent>();
  }
  std::vector<Color> colours;
  for (const auto& row : Rows()) colours.push_back(row->Text->Color());
  EXPECT_EQ(colours, (std::vector{palette.NeutralName, palette.EnemyName, palette.OwnName}));
}

TEST_F(BattleChatTest, LogShowsThreeRowsAndSixWhileTyping) {
  // Eight messages exceed both limits, so the height shows the limit and not the number of
  // messages.
  for (int i = 0; i < 8; ++i) Say(me, "go");
  const float row = Rows()[0]->GetComponent<RectTransform>()->Rect().Height;
  // With a row height of 0 both comparisons below would hold for any number of rows.
  ASSERT_GT(row, 0);
  EXPECT_NEAR(Widget<ChatLogHolder>().Window->Rect().Height, 3 * row, 0.01);
  EXPECT_FALSE(Widget<ChatPanel>().IsMarkerVisible());
  Tap(KeyCode::T);
  EXPECT_NEAR(Widget<ChatLogHolder>().Window->Rect().Height, 6 * row, 0.01);
  EXPECT_TRUE(Widget<ChatPanel>().IsMarkerVisible());
}

TEST_F(BattleChatTest, LongMessagesStayInsideTheChat) {
  const RectTransform& window = *Widget<ChatLogHolder>().Window;
  // Corner 2 is the upper right one and corner 0 the lower left one.
  const auto top = [](const RectTransform& part) { return part.GetWorldCorners()[2].Y; };
  const float place = top(*Widget<ChatPanel>().GetComponent<RectTransform>());
  for (int i = 0; i < 3; ++i) {
    // Checked before each message, beginning with the empty log; the comparison after the loop
    // covers the third. By then the window has grown to the top of the panel and must stop there.
    EXPECT_LE(top(window), place);
    Say(me, std::string(300, 'w'));
  }
  EXPECT_NEAR(top(window), place, 0.01);
  EXPECT_NEAR(Rows()[2]->GetComponent<RectTransform>()->GetWorldCorners()[0].Y, window.GetWorldCorners()[0].Y, 0.01)
      << "the latest message is visible";
}

TEST_F(BattleChatTest, LogKeepsFiftyRowsAndFadesOut) {
  // Of 60 messages the first 10 are dropped, so the oldest row left is "11".
  for (int i = 1; i <= 60; ++i) Say(me, ToText(i));
  ASSERT_EQ(Rows().size(), 50u);
  EXPECT_EQ(Rows()[0]->Message->Content(), "11");
  const Ref<CanvasGroup> window = Widget<ChatLogHolder>().Window->GetComponent<CanvasGroup>();
  // The log is still opaque after 10 seconds and gone after 20, so the whole fade lies in between.
  for (auto [seconds, alpha] : {std::pair{10.0f, 1.0f}, {10.0f, 0.0f}}) {
    Run(seconds);
    EXPECT_EQ(window->Alpha, alpha);
  }
  // Typing brings the faded log back without a new message.
  Tap(KeyCode::T);
  Frame();
  EXPECT_EQ(window->Alpha, 1);
}

}  // namespace
}  // namespace game
