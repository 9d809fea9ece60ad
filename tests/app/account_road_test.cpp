/*
 * Plays the life of an account through the game's menus against a practice server in the same
 * process: signing in, registering, chatting, paying, signing out and losing the connection. The
 * tests click controls by path, type keys and let game time run, then check the texts on the
 * screen and the current user's components. Whether the game signs in by itself is a switch that
 * is set before the first wait, because the waits already drive the game. The server outlives a
 * simulated restart, so accounts, names and balances can be checked afterwards.
 */
#include <gtest/gtest.h>

#include "account/chat/chat_line.h"
#include "account/login/sign_in.h"
#include "app/autopilot/self_sign_in.h"
#include "app/game_run.h"
#include "app/scenes/error_reporter.h"
#include "app/scenes/scene_loader.h"
#include "menus/account/user_level_view.h"
#include "model/user/user_components.h"
#include "platform/core/pattern.h"
#include "platform/machine/cursor.h"
#include "platform/machine/testing.h"
#include "platform/ui/rect_transform.h"
#include "practice/practice_player.h"
#include "support/expected_errors.h"

namespace game {
namespace {

using test::GameRun;

class AccountRoad : public testing::Test {
 protected:
  // The click gives the field the focus, and the frames that follow let the game handle the keys.
  // A \r at the end of the text submits the form.
  void Type(std::string_view input, std::string_view text) {
    game.Click(input);
    platform::Type(text);
    game.Run(0.2f);
  }
  // Waits instead of just asking: it runs the game until the connection, the user and the closed
  // login screen are all there, and gives false when the time runs out.
  bool IsSignedIn() {
    return game.Until([] { return GameRun::IsConnected() && CurrentUser::Entity() && !GameRun::Shown("Login"); });
  }
  // Imitates a new start within one process. The user entity is static state that a real start
  // would find empty; left in place, it could satisfy IsSignedIn before the new sign-in has
  // happened.
  void StartAgain() {
    SceneLoader::LoadScene(SceneNames[0]);
    game.Run(0.1f);
    CurrentUser::SetEntity(nullptr);
  }
  /// Leaves the tutorial that starts for a new account.
  void LeaveGuide() {
    ASSERT_TRUE(game.Until([] { return GameRun::Shown("Step/Text") != nullptr; }, 300));
    game.Run(2);
    game.Look("first-step");
    // Three taps, an odd number, leave the dialog open for the click on Leave.
    for (bool isAsked : {true, false, true}) {  // Escape opens the question, and also closes it
      platform::Tap(platform::KeyCode::Escape);
      game.Run(0.5f);
      EXPECT_EQ(GameRun::Shown("LeaveDialog/Body/Leave") != nullptr, isAsked);
    }
    game.Click("LeaveDialog/Body/Leave");
    game.Run(1);
  }
  void SignOut() {
    for (const char* button : {"Bar/SignOut", "SignOutDialog/Answers/Yes"}) game.Click(button);
    ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignIn/Password") != nullptr; }));
  }
  static const std::string& Name() { return CurrentUser::Entity()->GetComponentOf<NameTextComponent>().Text; }
  static std::int64_t Gems() { return CurrentUser::Entity()->GetComponentOf<SecondaryBalanceComponent>().Amount; }

  // Declared before the game, which is built from it, so it is also destroyed after the game.
  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(AccountRoad, WrongPasswordIsRefusedAndRightPasswordIsSaved) {
  PracticeAccess::SignsInByItself() = false;
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignIn") != nullptr; }));
  Type("SignIn/Password", "guess\r");
  EXPECT_NE(GameRun::TextOf("SignIn/Message").find("wrong name or password"), std::string::npos);
  EXPECT_FALSE(CurrentUser::Entity());
  Type("SignIn/Password", "practice");
  game.Click("Idle/Enter");
  ASSERT_TRUE(IsSignedIn());

  StartAgain();
  PracticeAccess::SignsInByItself() = true;
  EXPECT_TRUE(IsSignedIn());
  for (const char* button : {"Bar/SignOut", "SignOutDialog/Answers/Yes"}) game.Click(button);
  // One second gives an automatic sign-in, which is switched on here, the chance to show itself.
  game.Run(1);
  EXPECT_TRUE(GameRun::Shown("SignIn/Password")) << "a player who has signed out is not signed in again";
}

TEST_F(AccountRoad, ServerAsksAQuestionAfterThreeWrongPasswords) {
  PracticeAccess::SignsInByItself() = false;
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignIn") != nullptr; }));
  for (int i = 0; i < 3; ++i) Type("SignIn/Password", "guess\r");
  game.Run(0.5f);
  const std::string question = GameRun::TextOf("SignIn/Question/Text");
  ASSERT_TRUE(question.starts_with("How much is "));
  game.Look("login-question");
  Type("SignIn/Password", "practice\r");
  game.Run(2);
  EXPECT_FALSE(CurrentUser::Entity()) << "the question was not answered";
  // The question is read anew after the refused attempt, in case it has changed. For "How much is
  // 3 + 4" the two groups give 3 and 4, and the answer typed is 7.
  const TextPattern numbers(R"((\d+) \+ (\d+))");
  const auto asked = numbers.Find(GameRun::TextOf("SignIn/Question/Text"));
  Type("SignIn/Question/Answer", FormatNumber(ParseInt32(asked->Groups[1]) + ParseInt32(asked->Groups[2])));
  Type("SignIn/Password", "practice\r");
  EXPECT_TRUE(IsSignedIn());
}

TEST_F(AccountRoad, NewPlayerRegistersAndUsesTheChat) {
  PracticeAccess::SignsInByItself() = false;
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignIn") != nullptr; }));
  game.Click("NewAccount");
  Type("Register/Name", "\t");
  EXPECT_TRUE(GameRun::Shown("Register/Password")->GetComponent<InputField>()->IsFocused());
  Type("Register/Name", "player");
  EXPECT_EQ(GameRun::TextOf("Register/Name/Message"), "This name is taken.");
  // Typed without a click, so the digit is added to the name in the field and makes player2, which
  // is free.
  platform::Type("2");
  game.Run(0.1f);
  Type("Register/Password", "long enough");
  Type("Register/Repeat", "long enough");
  Type("Register/Mail", "fox@example.com");
  game.Click("Register/Create");
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Register/Message"), "Please confirm that you have read the rules.");
  // The click on News turns the news off, which is why no notice card may appear later. Create
  // works this time because the consent is ticked first.
  for (const char* control : {"Register/Consent", "Register/News", "Register/Create"}) game.Click(control);
  ASSERT_TRUE(IsSignedIn());
  EXPECT_EQ(CurrentUser::Entity()->GetComponentOf<NameTextComponent>().Text, "player2");
  EXPECT_EQ(GameRun::TextOf("Level/Points"), "0 / 2,000");
  LeaveGuide();
  EXPECT_FALSE(GameRun::Shown("NoticeCard (copy)")) << "the player wants no news";
  game.Click("Bar/Players");
  EXPECT_EQ(GameRun::TextOf("Member/Source") + " " + GameRun::TextOf("Member/Contribution"), "No battle yet 0");
  game.Click("Bar/Home");

  game.Click("Chat/Open");
  // The trainer repeats what it hears. The transcript below has no echo of psst, sent while the
  // trainer is blocked, but one of hello, sent after the block is lifted; the commands themselves
  // leave no line.
  for (const char* text : {"/block Trainer\r", "psst\r", "/unblock Trainer\r", "hello\r"}) {
    Type("InputArea/Input", text);
    game.Run(1.2f);  // until the trainer has repeated the message
  }
  std::string said;
  for (const auto& line : Object::FindObjectsOfType<ChatLineView>())
    said += line->Message->SenderName + ": " + line->Message->Text.substr(0, line->Message->Text.find('\n')) + "\n";
  EXPECT_EQ(said, "System: Welcome!\nplayer2: psst\nplayer2: hello\nTrainer: hello\n");
  const auto sender = Object::FindObjectsOfType<ChatLineView>().back()->HeaderText->GetRectTransform();
  const Rect area = sender->Rect();
  // A point 8 units from the left edge at half height lies on the sender's name, whatever the
  // width of the header. The press and the release are kept in different frames.
  const Vector3 name = sender->TransformPoint({area.X + 8, area.Y + area.Height / 2, 0});
  platform::MovePointer(name.X, name.Y);
  platform::PressMouse(1);
  game.Run(0.1f);
  platform::ReleaseMouse(1);
  game.Click("TargetMenu (copy)/Copy");
  EXPECT_EQ(*platform::Clipboard::Text, "Trainer");

  SignOut();
  Type("SignIn/Password", "practice\r");
  EXPECT_FALSE(CurrentUser::Entity()) << "the account has its own password";
  for (const char* login : {"player2", "fox@example.com"}) {
    GameRun::Shown("SignIn/Name")->GetComponentInChildren<InputField>()->SetText(login);
    Type("SignIn/Password", "long enough\r");
    ASSERT_TRUE(IsSignedIn());
    EXPECT_EQ(Name(), "player2");
    SignOut();
  }
  StartAgain();
  // The automatic attempt cannot succeed, since this account has its own password. It has to fail
  // silently: the name stays filled in and no message appears.
  PracticeAccess::SignsInByItself() = true;
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignIn/Password") != nullptr; }));
  game.Run(2);
  EXPECT_EQ(GameRun::TextOf("SignIn/Name"), "player2");
  EXPECT_EQ(GameRun::TextOf("SignIn/Message"), "") << "only the game has tried a password";
}

TEST_F(AccountRoad, SignOutEndsABattleThatWasFoundMeanwhile) {
  ASSERT_TRUE(IsSignedIn());
  game.Click("Bar/SignOut");
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignOutDialog/Answers/Yes") != nullptr; }));
  game.Run(1);
  // No game.Run comes between this click and EnterBattle, so the battle starts on the server while
  // the sign-out is still on its way.
  platform::Click(GameRun::Shown("SignOutDialog/Answers/Yes"));
  machine.Server.Player().EnterBattle();
  EXPECT_TRUE(game.Until([] { return GameRun::Shown("SignIn/Password") != nullptr; }, 600));
}

TEST_F(AccountRoad, GuestIsSignedInAgainAtTheNextStart) {
  PracticeAccess::SignsInByItself() = false;
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignIn") != nullptr; }));
  for (const char* control : {"NewAccount", "Register/Consent", "Register/Quick"}) game.Click(control);
  ASSERT_TRUE(IsSignedIn());
  EXPECT_EQ(Name(), "guest");
  // The game does not sign in by itself in this test, so only the account saved for the guest can
  // bring the player back.
  StartAgain();
  ASSERT_TRUE(IsSignedIn());
  LeaveGuide();
  for (const char* button : {"Bar/Settings", "Tabs/Account", "Account/ChangeName"}) game.Click(button);
  Type("Form/Name", "Quokka");
  game.Run(1.5f);
  game.Click("Form/Buy");
  game.Run(1);
  EXPECT_EQ(GameRun::TextOf("Bar/Gems"), "20") << "the first change of the name is free";
  StartAgain();
  ASSERT_TRUE(IsSignedIn());
  EXPECT_EQ(Name(), "Quokka");
  EXPECT_EQ(Gems(), 20);
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("Panels/Step")) << "the tutorial stays closed after the player has left it";

  for (const char* button : {"Bar/Settings", "Tabs/Account", "Account/ChangePassword"}) game.Click(button);
  Type("PasswordPopup/Password", "goldfish");
  Type("PasswordPopup/Repeat", "goldfish");
  game.Click("Repeat/Field/Send");
  game.Run(0.5f);
  // The next sign-in shows that the new password has replaced the saved one; typing it after the
  // sign-out shows that the server knows it too.
  StartAgain();
  ASSERT_TRUE(IsSignedIn());
  SignOut();
  Type("SignIn/Password", "goldfish\r");
  ASSERT_TRUE(IsSignedIn());

  SignOut();
  // The first guest now has a password of its own, so a second guest is needed to try the default
  // one.
  for (const char* control : {"NewAccount", "Register/Consent", "Register/Quick"}) game.Click(control);
  ASSERT_TRUE(IsSignedIn());
  StartAgain();
  ASSERT_TRUE(IsSignedIn());
  LeaveGuide();
  SignOut();
  Type("SignIn/Password", "practice\r");
  ASSERT_TRUE(IsSignedIn()) << "guests can use the default password";
  EXPECT_EQ(Name(), "guest");
}

TEST_F(AccountRoad, PlayerBuysGemsWithACardAndExchangesThem) {
  ASSERT_TRUE(IsSignedIn());
  game.Click("Bar/Store");
  game.Click("Tabs/Money");
  game.Click("Offers/Offer411");
  game.Run(0.5f);
  platform::Click(GameRun::Shown("Methods/Entries")->GetTransform()->GetChild(1)->GetGameObject());
  Type("Card/Number", "2720000000000000");
  Type("Expiry/Month", "07");
  for (const char* text : {"31", "123"}) {  // after two digits, the other keys go to the next field
    platform::Type(text);
    game.Run(0.1f);
  }
  Type("Card/Holder", "Jo Doe");
  game.Click("Card/Pay");
  EXPECT_TRUE(GameRun::Shown("Purchase/Waiting"));
  game.Run(1.2f);
  EXPECT_EQ(GameRun::TextOf("Code/Text") + " " + GameRun::TextOf("Price/Text"), "P-001 4.99 EUR");
  EXPECT_EQ(Gems(), 950);
  game.Click("Done/Close");

  game.Click("Tabs/Exchange");
  EXPECT_EQ(GameRun::TextOf("Form/Receive"), "1000");
  game.Click("Form/Confirm");
  game.Click("ConfirmSpend/Confirm");
  // The exchange costs 100 gems, from 950 down to 850, and adds the 1000 coins shown in the form,
  // which makes 6000.
  EXPECT_EQ(Gems(), 850);
  EXPECT_EQ(CurrentUser::Entity()->GetComponentOf<PrimaryBalanceComponent>().Amount, 6000);
  SignOut();
  Type("SignIn/Password", "practice\r");
  ASSERT_TRUE(IsSignedIn());
  EXPECT_EQ(Gems(), 850) << "the balance is kept";
}

TEST_F(AccountRoad, LostConnectionOpensTheErrorScene) {
  ASSERT_TRUE(IsSignedIn());
  // Closing the connection from the server's side leads to two logged errors, while the stopped
  // server in the next test causes one.
  test::ExpectErrors(2);
  machine.Server.Player().Client.Close();
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Error/Window") != nullptr; }));
  game.Run(0.1f);
  EXPECT_EQ(GameRun::TextOf("Window/Title"), "Connection lost");
}

TEST_F(AccountRoad, ErrorSceneShowsThatTheServerHasStopped) {
  ASSERT_TRUE(IsSignedIn());
  test::ExpectErrors(1);
  // Destroying and rebuilding in place keeps the member at its address and leaves a living object
  // for the machine's own destructor.
  std::destroy_at(&machine.Server);  // replaced by a new server
  std::construct_at(&machine.Server);
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Error/Window") != nullptr; }));
  game.Run(0.1f);
  EXPECT_EQ(GameRun::TextOf("Window/Title"), "Server stopped");
}

}  // namespace
}  // namespace game
