/*
 * Tests the chat of the menu and what surrounds it: previews, unread counts, tabs, commands, the
 * single input line, the player picker, links and the strip used in battle. The fixture signs a
 * user in, creates one channel before the window and one after it, so both orders are covered by
 * each test. The tests send events to channels or imitate keys and clicks, let the world run, and
 * then read widgets, components or the events that were sent. Several destroy the window and build
 * it again, which shows what is kept on the channels and what goes with the window.
 */
#include "account/chat/chat_input.h"
#include "account/chat/chat_log.h"
#include "account/chat/chat_panel.h"
#include "account/chat/chat_text_box.h"
#include "account/notices/request_events.h"
#include "menus/players/friend_relations.h"
#include "menus/players/invitations.h"
#include "menus/players/player_picker.h"
#include "menus/players/target_options.h"
#include "model/battle/battle.h"
#include "model/user/block_list.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "support/screen_test.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_requests.h"
#include "ui/menu/screen_state.h"
#include "ui/tutorial/tutorial_components.h"

using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Chat : public test::ScreenTest {
 protected:
  IEntity& Channel(int type) {
    IEntity& channel = World.Entity("channel");
    Give<ChannelTypeComponent>(channel, type);
    return channel;
  }
  Chat() : ScreenTest({"ChatInstaller.Install"}) {}

  // The false marks a player's message. Tests that need a system message send the event themselves
  // with true.
  void Say(IEntity& channel, std::string text, std::string name = "Otto", EntityId sender = 7) {
    Send<ChatMessageReceived>(channel, text, false, name, sender);
  }
  static ChannelTab& TabOf(IEntity& channel) { return channel.GetComponentOf<ChannelTab>(); }
  // Replaces the draft and presses Return. With Shift held the same call adds a line break instead
  // of sending.
  void Submit(std::string_view text) {
    Log->TextInput->ActivateInputField();
    Log->TextInput->SetText(text);
    Type("\r");
    World.Run(0.1f);
  }

  void ClickName(const ChatLineView& line) {
    // Corner 1 is the upper left one, so the point lies just inside the beginning of the header,
    // where the name is. Press and release get a frame each, as in an ordinary click.
    const Vector3 corner = line.HeaderText->GetComponent<RectTransform>()->GetWorldCorners()[1];
    MovePointer(corner.X + 10, corner.Y - 5);
    PressMouse(0);
    World.Frame();
    ReleaseMouse(0);
    World.Frame();
  }

  // Members are initialised in this order, after the base class has installed the chat systems;
  // moving one changes what the window finds when it is built. News ends up selected without a
  // choice, and many tests rely on that.
  IEntity& User = SignIn();
  IEntity& General = Channel(ChannelTypes::General);  // shared before the window exists
  Ref<ChatLog> Log = Add(&ChatLog::BuildForMenu);
  IEntity& News = Channel(ChannelTypes::News);
};

}  // namespace

TEST(ChatPreview, IsTheBeginningOfTheFirstLine) {
  // The name counts towards the length: "@Bo: " takes 5 characters, so of 28 letters 27 fit into
  // 32 before the ellipsis. A line break cuts the text even when there is room. A name that is too
  // long stays whole and leaves no place for the text, and the user's own message has no name.
  const std::pair<ChatMessage, std::string> cases[] = {
      {{"Bo", std::string(26, 'x')}, "@Bo: " + std::string(26, 'x')},
      {{"Bo", std::string(28, 'x')}, "@Bo: " + std::string(27, 'x') + "…"},
      {{"Bo", "one\ntwo"}, "@Bo: one…"},
      {{.SenderName = "Bo", .Text = "mine", .IsOwn = true}, "mine"},
      {{std::string(40, 'n'), "lost"}, "@" + std::string(40, 'n') + "…"},
  };
  for (const auto& [message, shown] : cases) {
    // The colour tags are removed, so only what the player reads is compared.
    EXPECT_EQ(TextPattern("<[^>]*>").Replace(message.PreviewText([](int) { return Color::White; }), ""), shown);
  }
  // Here the tags are compared too: a system sender has a colour of its own, not the white that
  // the function returns, and no "@".
  const ChatMessage notice{.SenderName = "System", .Text = "Hi", .IsSystem = true};
  EXPECT_EQ(notice.PreviewText([](int) { return Color::White; }), "<color=#FFEB04>System</color>: Hi");
}

TEST_F(Chat, ClickOutsideTheOpenWindowClosesIt) {
  Click("Chat/Open");
  EXPECT_TRUE(Log->TextInput->IsFocused()) << "the player can type at once";
  // A click on a part of the window must not count as one outside.
  Click("Header/Title");
  EXPECT_TRUE(Log->IsOpen());
  platform::MovePointer(1200, 600);
  platform::PressMouse(0);
  World.Frame();
  platform::ReleaseMouse(0);
  // No frame has run since the release, so the window must have closed by then.
  EXPECT_FALSE(Log->IsOpen());

  // The link lies outside the window and opens it. The check for outside clicks sees the same
  // click and must not close the window again at once.
  const auto link = Add([&](GameObject& screen) {
    const Ref<GameObject> button = Ui::Action(screen, "Link", "chat.type", Log, &ChatLog::Open)->GetGameObject();
    Ui::Place(*button, {1, 1}, {-100, -100}, {100, 50});
    return button;
  });
  platform::Click(link);  // a tap on a touchpad presses and releases in one frame
  World.Frame();
  EXPECT_TRUE(Log->IsOpen());
}

TEST_F(Chat, KeepsTheNewestLinesAndTheFirstOneNamesItsSender) {
  for (int i = 1; i <= 120; ++i) Say(News, FormatNumber(i));
  // Of 120 messages the history keeps 51, from 70 on, and the window shows 50, from 71 on. The
  // first line names its sender although the message before it, now without a line, came from the
  // same one.
  EXPECT_EQ(News.GetComponentOf<ChannelHistory>().Messages.front().Text, "70");
  ASSERT_EQ(Log->Lines.size(), 50u);
  EXPECT_EQ(Log->Content->GetChild(0)->GetComponent<ChatLineView>()->Message->Text, "71");
  EXPECT_EQ(std::pair(Log->Lines[0]->HasHeader, Log->Lines[1]->HasHeader), std::pair(true, false));
  EXPECT_EQ(TextOf("Collapsed/Unread"), "99+");
  EXPECT_EQ(TextOf("Preview"), "@Otto: 120");

  Click("Chat/Open");
  EXPECT_EQ(Log->UnreadTotal, 0);
  EXPECT_NEAR(Log->Scroll->VerticalNormalizedPosition(), 0, 0.01f);
  // Position 0 is the bottom. At 0.05 the view is still close enough to follow new lines, at 0.5
  // the player is reading older ones.
  for (auto [position, follows] : {std::pair(0.5f, false), std::pair(0.05f, true)}) {
    Log->Scroll->SetVerticalNormalizedPosition(position);
    World.Frame();
    EXPECT_EQ(Log->StickToBottom, follows);
  }

  Log->Scroll->SetVerticalNormalizedPosition(0.5f);
  World.Frame();
  // A line from the middle, so it survives when ten new lines push out the ten oldest. The content
  // above it shrinks then, and the scroll position has to make up for that.
  const Ref<ChatLineView> read = Log->Lines[25];
  const float height = read->GetTransform()->Position().Y;
  for (int i = 121; i <= 130; ++i) Say(News, FormatNumber(i));
  World.Frame();
  EXPECT_NEAR(read->GetTransform()->Position().Y, height, 0.5f) << "the lines that the player reads do not move";
}

TEST_F(Chat, CountsUnreadMessagesUntilTheirTabIsSelected) {
  Give<BlockListComponent>(User, OrderedSet<EntityId>{8});
  for (int i = 0; i < 3; ++i) Say(General, "hello");
  Say(General, "blocked", "Troll", 8);
  Say(General, "written in a room", "Me", User.Id());
  Send<ChatMessageReceived>(News, "always", true, "", 8);
  // Only the three greetings count in General: the blocked sender and the user's own message do
  // not. The system message in News counts although its sender is blocked, which makes 4. News is
  // selected, but nothing is read while the window is closed.
  EXPECT_EQ(std::pair(TabOf(General).UnreadCount, Log->UnreadTotal), std::pair(3, 4));
  EXPECT_EQ(Log->Lines.size(), 1u);

  Click("Chat/Open");
  Say(News, "seen at once");
  // Opening has read the one message in News, and the new one there is seen at once, so the 3 of
  // General remain.
  EXPECT_EQ(Log->UnreadTotal, 3);
  platform::Click(TabOf(General).GetGameObject());
  World.Frame();
  // The user's own message from the room has a line even though it was not counted: 3 + 1 = 4.
  EXPECT_EQ(std::tuple(Log->UnreadTotal, Log->Lines.size(), TextOf("Header/Title")), std::tuple(0, 4u, "General"));
  EXPECT_FALSE(News.HasComponentOf<SelectedChannel>());

  // History adds a line but is not news, so the unread total stays 0.
  Send<ChatHistoryEvent>(General, ChatMessage{"Bo", "long ago"});
  EXPECT_EQ(std::pair(Log->UnreadTotal, Log->Lines.size()), std::pair(0, std::size_t{5}));

  World.Engine().DeleteEntity(General);
  EXPECT_TRUE(News.HasComponentOf<SelectedChannel>());
}

TEST_F(Chat, BattleHistoryHasNoInputAndAcceptsEveryChannelType) {
  const auto history = Add([](GameObject& screen) { return ChatLog::Build(*Ui::Child(screen, "History")); });
  history->Open();
  EXPECT_FALSE(Shown("History/Window/InputArea/Send"));
  // The preview must be written for a channel type such as 77 as well.
  history->FormatLine({.SenderName = "Bo", .Text = "hi", .ChannelType = 77});
  EXPECT_THAT(history->PreviewText->Content(), testing::HasSubstr("hi"));
}

TEST_F(Chat, ReturnSendsAndShiftReturnAddsALineBreak) {
  Log->Open();
  // Empties the record, so that the events of opening the window are not taken for those of the
  // messages.
  TakeSent();
  // Without tags and outer spaces nothing is left, and nothing may be sent.
  Submit("  <b></b> ");
  EXPECT_THAT(TakeNames(), IsEmpty());
  Submit(" <COLOR=red>hi</color> 1<2 ");
  EXPECT_THAT(TakeSent().at(0).Targets, ElementsAre(News.Id()));
  // Tags are removed whatever their case, but the "<" in "1<2" begins no tag and stays.
  EXPECT_EQ(Last<ChatPost>().Text, "hi 1<2");
  EXPECT_TRUE(Log->TextInput->IsFocused());

  Press(KeyCode::LeftShift);
  // Six presses, but only five breaks: the last one is refused, which limits the text to six
  // lines. The input area has to grow with them.
  for (int i = 0; i < 6; ++i) Submit(Log->TextInput->Text() + "a");
  EXPECT_EQ(Log->TextInput->Text(), "a\na\na\na\na\na");
  EXPECT_GT(Log->InputRect->SizeDelta().Y, 60);
  EXPECT_THAT(TakeNames(), IsEmpty());
}

TEST_F(Chat, EnterOnTheKeypadDoesNotSend) {
  Log->Open();
  TakeSent();
  Log->TextInput->SetText("hello");
  Press(KeyCode::KeypadEnter);
  World.Run(0.1f);
  // The window differs here from the single input line, which sends with either key.
  EXPECT_THAT(TakeNames(), IsEmpty());
  Type("!");
  World.Run(0.1f);
  EXPECT_EQ(Log->TextInput->Text(), "hello!") << "the player can continue to type";
}

TEST_F(Chat, HugeMessagesAreShortenedOnArrival) {
  // A live message and one from the history arrive by different events, and both must be cut to
  // 2000 characters of text and 64 of name before they are stored.
  Say(News, std::string(1'000'000, 'x'), std::string(1'000, 'n'));
  Send<ChatHistoryEvent>(News, ChatMessage{std::string(1'000, 'n'), std::string(1'000'000, 'x')});
  for (const ChatMessage& message : News.GetComponentOf<ChannelHistory>().Messages)
    EXPECT_EQ(std::pair(message.Text.size(), message.SenderName.size()), std::pair(std::size_t{2000}, std::size_t{64}));
  for (const auto& line : Log->Lines) EXPECT_EQ(line->Message->Text.size(), 2000u);
}

TEST_F(Chat, SomeScreensHideTheWindow) {
  Log->Open();
  Tap(KeyCode::Escape);
  World.Frame();
  EXPECT_TRUE(Shown("Chat/Open"));
  World.Menu->SetState(ScreenState::BattleResult);
  EXPECT_TRUE(Log->IsHidden);
  World.Menu->SetState(ScreenState::Store);
  EXPECT_FALSE(Log->IsHidden);
  Give<SilencedMarker>(User);
  // A silenced user can still read, but the input field is taken away.
  EXPECT_FALSE(Shown("InputArea/Input"));
}

TEST_F(Chat, NameOpensATalkAndForgedLinksHaveNoEffect) {
  Log->Open();
  Say(News, "<link=/block Friend>click</link>", "two words");
  Say(News, "hello");
  Send<ChatMessageReceived>(News, "Welcome", true);
  World.Run(0.1f);
  // Markup that a player types must not become a link, or a click on it could run a command in the
  // reader's name.
  EXPECT_THAT(Log->Lines[0]->BodyText->GetComponent<MeshText>()->Links(), IsEmpty());
  TakeSent();
  for (const auto& line : Log->Lines) ClickName(*line);
  // Of the three lines only Otto's leads to a lookup. The first sender has a name of two words,
  // and the last line is a system message.
  EXPECT_THAT(TakeNames(), ElementsAre("DirectChannelLookup"));
  EXPECT_EQ(Last<DirectChannelLookup>().Name, "Otto");
}

TEST_F(Chat, DirectChannelGetsOneTabWithItsFirstMessage) {
  IEntity &partner = World.Entity("partner"), &direct = Channel(ChannelTypes::Direct);
  Give<NameTextComponent>(partner, "Otto");
  Give<ChannelMembersComponent>(direct, std::vector{User.Id(), partner.Id()});
  Send<ChatMessageReceived>(direct, "system", true);
  // A system message alone opens no tab for a direct channel; the first one from a player does.
  EXPECT_FALSE(direct.HasComponentOf<ChannelTab>());
  Say(direct, "one");
  Say(direct, "two");
  // General, News and the talk: the second message uses the tab of the first.
  EXPECT_EQ(Log->GetComponentsInChildren<ChannelTab>().size(), 3u);
  EXPECT_EQ(TabOf(direct).UnreadCount, 2);
  EXPECT_TRUE(News.HasComponentOf<SelectedChannel>());

  Log->Open();
  // The talk exists already, so the command selects its tab instead of creating another.
  Submit("/talk Otto");
  EXPECT_EQ(TextOf("Header/Title"), "Otto");

  platform::Object::DestroyImmediate(Log->GetGameObject());  // a battle destroys the menu
  Say(direct, "three");
  Log = Add(&ChatLog::BuildForMenu);
  // Messages and selection live on the channel, not in the window. The new window therefore shows
  // the same talk with all four lines, including the one that arrived while there was no window.
  EXPECT_EQ(std::pair(TextOf("Header/Title"), Log->Lines.size()), std::pair(std::string("Otto"), std::size_t(4)));
}

TEST_F(Chat, SingleLineIsShortenedAndSentWithEitherEnterKey) {
  const Ref<ChatInputView> view = Add(&ChatInputView::Build);
  // The fourth letter does not fit, so "abcd" is sent as "abc".
  view->MaxLength = 3;
  view->Input->ActivateInputField();
  Type("abcd");
  Tap(KeyCode::KeypadEnter);
  World.Frame();
  EXPECT_EQ(Last<ChatPost>().Text, "abc");
  EXPECT_EQ(view->Input->Text(), "");

  // Leaves a draft in the line, which must neither be sent nor changed by the Return meant for the
  // window.
  Type("one");
  World.Frame();
  Log->Open();
  Submit("two");
  EXPECT_EQ(Last<ChatPost>().Text, "two") << "the line does not take the keys of the window";
  EXPECT_EQ(view->Input->Text(), "one");

  Log->Collapse();
  Give<SilencedMarker>(User);
  view->Input->ActivateInputField();
  // The line refuses the focus while the user is silenced and accepts it again afterwards.
  EXPECT_FALSE(view->Input->IsFocused());
  User.RemoveComponentOf<SilencedMarker>();
  view->Input->ActivateInputField();
  EXPECT_TRUE(view->Input->IsFocused());
}

TEST_F(Chat, PickerSearchesAfterTheTypingEnds) {
  const Ref<PlayerPickerPopup> picker = Add(&PlayerPickerPopup::Build);
  picker->List->SetEnabled(false);  // other tests cover its rows
  picker->Show();
  // Abel is on the list of the other tab, so of the three friends two remain here.
  picker->FirstList = {{1, "Abel"}};
  Send<EntryAcceptedNamesEvent>(User, EntryNames{{1, "Abel"}, {2, "xaby"}, {3, "Cain"}});
  EXPECT_EQ(picker->List->ItemCount(), 2);
  // Each change starts the wait again: 0.8 seconds after "A" nothing is filtered yet, because "AB"
  // is only 0.4 seconds old. The next 0.2 seconds are enough.
  for (const char* text : {"A", "AB"}) {
    Enter("Search", text);
    World.Run(0.4f);
    EXPECT_EQ(picker->List->ItemCount(), 2);
  }
  World.Run(0.2f);
  // The search ignores case and also finds the text inside a name.
  EXPECT_EQ(picker->List->Filtered.at(0).Name, "xaby");
  EXPECT_EQ(picker->List->ItemCount(), 1);
  Click("Tabs/Chosen");
  EXPECT_EQ(picker->List->Filtered.at(0).Name, "Abel");

  Click("Tabs/Friends");
  Enter("Search", "");
  World.Run(0.6f);
  PlayerInvitedEvent invited;
  invited.Id = 2;
  World.Engine().ScheduleEvent(invited, User);
  // An invited player leaves the list, so only Cain is left of the two.
  EXPECT_EQ(picker->List->ItemCount(), 1);
  Send<InvitationAnsweredEvent>(User, 2, false);
  EXPECT_EQ(picker->List->ItemCount(), 2) << "a player who has declined can be invited again";
  Send<AcceptedIdRemovedEvent>(User, 3);
  EXPECT_EQ(picker->List->ItemCount(), 1) << "a former friend is removed";
}

TEST_F(Chat, TalkWithoutMessagesGetsANewTabAfterABattle) {
  IEntity &partner = World.Entity("partner"), &direct = Channel(ChannelTypes::Direct);
  Give<NameTextComponent>(partner, "Otto");
  Give<ChannelMembersComponent>(direct, std::vector{User.Id(), partner.Id()});
  Log->Open();
  Submit("/talk Otto");
  // The talk now has neither messages nor the selection, so the new window has no reason of its
  // own to give it a tab.
  Send<ChannelSelected>(News);
  platform::Object::DestroyImmediate(Log->GetGameObject());
  // The tab is part of the window and must leave the channel with it, or the next command would
  // find a destroyed one.
  EXPECT_FALSE(direct.HasComponentOf<ChannelTab>());

  Log = Add(&ChatLog::BuildForMenu);
  Log->Open();
  Submit("/talk Otto");
  EXPECT_EQ(TextOf("Header/Title"), "Otto");
}

TEST_F(Chat, MessagesFromDuringABattleAreUnreadInTheMenu) {
  IEntity &partner = World.Entity("partner"), &direct = Channel(ChannelTypes::Direct);
  Give<NameTextComponent>(partner, "Otto");
  Give<ChannelMembersComponent>(direct, std::vector{User.Id(), partner.Id()});
  Say(direct, "one");
  platform::Object::DestroyImmediate(Log->GetGameObject());  // a battle destroys the menu
  Say(direct, "are you there?");
  Log = Add(&ChatLog::BuildForMenu);
  // "one" was not read before the battle, and the second message came when there was no tab to
  // count it. The new window has to get both from the channel.
  EXPECT_EQ(std::pair(TabOf(direct).UnreadCount, Log->UnreadTotal), std::pair(2, 2));
  EXPECT_THAT(Log->PreviewText->Content(), testing::HasSubstr("are you there?"));

  // Opening the talk from the partner's entry selects its channel, which reads both messages.
  Send<EntryMessageEvent>(partner);
  EXPECT_EQ(std::pair(TextOf("Header/Title"), Log->UnreadTotal), std::pair(std::string("Otto"), 0));
}

TEST_F(Chat, OpenWindowAlwaysHasASelectedChannel) {
  World.Engine().DeleteEntity(News);
  // The selection may have moved to General when News was deleted. Taking it away leaves none, so
  // Open must choose a channel or the text has nowhere to go.
  General.RemoveComponentIfPresent<SelectedChannel>();
  Log->Open();
  Submit("hello");
  EXPECT_EQ(Last<ChatPost>().Text, "hello");
}

TEST_F(Chat, BackKeyClosesTheOpenWindow) {
  EXPECT_FALSE(BackOverride::IsTaken());
  Log->Open();
  EXPECT_TRUE(BackOverride::Run());
  // The back key must be released with the window, or its next press would go to a closed one.
  EXPECT_FALSE(Log->IsOpen() || BackOverride::IsTaken());
}

TEST_F(Chat, OpenWindowMakesWayForATutorial) {
  Log->Open();
  Log->GetComponent<TutorialRunningNotice>()->OnRunning.Invoke();
  EXPECT_FALSE(Log->IsOpen());
}

TEST_F(Chat, TabsScrollToTheSelectedTalk) {
  Log->Open();
  for (int i = 0; i < 8; ++i) {
    IEntity &partner = World.Entity("partner"), &direct = Channel(ChannelTypes::Direct);
    Give<NameTextComponent>(partner, FormatText("Commander{0}", i));
    Give<ChannelMembersComponent>(direct, std::vector{User.Id(), partner.Id()});
    Submit(FormatText("/talk Commander{0}", i));
    World.Run(0.1f);
    const auto seen = Log->TabScroll->GetComponent<RectTransform>()->GetWorldCorners();
    const auto tab = TabOf(direct).GetComponent<RectTransform>()->GetWorldCorners();
    // The title must have the width its text needs; a tab squeezed into view would not do.
    EXPECT_GE(TabOf(direct).Title->GetRectTransform()->Rect().Width + 0.1f, TabOf(direct).Title->PreferredWidth());
    // Corners 0 and 2 give the left and right edges. The small margin allows for rounding.
    EXPECT_TRUE(seen[0].X <= tab[0].X + 0.1f && tab[2].X <= seen[2].X + 0.1f) << i;
  }
}

TEST_F(Chat, LinkOpensTheWindowAndMovesTheCaretBehindTheDraft) {
  const Ref<ChatInputView> view = Add(&ChatInputView::Build);
  Enter("ChatInput", "draft");
  // A caret inside the draft, so that its move to the end, 5 for "draft", can be noticed.
  view->Input->SetCaretPosition(1);
  TextLinkEvent link;
  link.Text = "chat:hello";
  World.Engine().ScheduleEvent(link, User);
  // The link only yields an event. Nothing opens until that is scheduled, so a missing result has
  // to stop the test here.
  ASSERT_TRUE(link.Result);
  link.Result->Schedule();
  World.Run(0.1f);
  EXPECT_TRUE(Log->IsOpen());
  EXPECT_EQ(Last<ChatPost>().Text, "hello");
  EXPECT_EQ(view->Input->CaretPosition(), 5);
}

TEST_F(Chat, DraftAndLinesAreClearedAfterTheBattle) {
  // Only the parts that this test touches are built, with the strip itself as the content that
  // holds the line.
  const auto panel = Add([](GameObject& screen) {
    return Ui::Add<ChatPanel>(screen, "Strip", [](ChatPanel& strip) {
      GameObject& object = *strip.GetGameObject();
      Ui::OwnEntity(object);
      strip.NameText = Ui::Label(object, "Channel");
      strip.Content = object.GetComponent<RectTransform>();
      strip.WideRect = Ui::Child(object, "Field")->GetComponent<RectTransform>();
      Ui::Add<ChatTextBox>(object, "Line");
    });
  });
  panel->SetCompact(true);  // a longer name leaves less room for the text
  // Name and field share one width: what the name gains, the field must lose.
  EXPECT_EQ(panel->NameText->GetComponent<RectTransform>()->SizeDelta().X + panel->WideRect->SizeDelta().X, 396);
  panel->Caption = "draft";
  IEntity& battle = World.Entity("battle");
  Give<BattleComponent>(battle);
  // The end of the battle is the deletion of its entity. The draft and the line go, while the
  // channel's name stays for the next battle.
  World.Engine().DeleteEntity(battle);
  EXPECT_EQ(panel->Caption, "");
  EXPECT_TRUE(Shown("Strip/Channel") && !Shown("Strip/Line"));
}

TEST_F(Chat, AChannelWhoseTypeChangesKeepsOneTab) {
  for (int type : {ChannelTypes::Room, ChannelTypes::News}) {
    // A type changes by removing the component and adding another. The tab must neither be lost
    // nor doubled: General and News still make 2.
    News.RemoveComponentOf<ChannelTypeComponent>();
    Give<ChannelTypeComponent>(News, type);
    World.Run(0.1f);
    EXPECT_EQ(Log->GetComponentsInChildren<ChannelTab>().size(), 2u);
    EXPECT_EQ(TabOf(News).Channel->GetComponentOf<ChannelHistory>().ChannelType, type);
  }
}
