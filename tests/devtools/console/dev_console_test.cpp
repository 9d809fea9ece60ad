/*
 * Drives the developer console with simulated keys, pointer and time, and reads its input line,
 * its output and the drawn labels. Tests of the keyboard go through Open and Write or Hit, which
 * run the frames that the console needs to notice a key. Tests of commands use Answer, which calls
 * the console directly and needs no frames. Opening takes time, during which keys are ignored, so
 * the length of each wait matters.
 */
#include "devtools/console/dev_console.h"

#include <gmock/gmock.h>

#include "battle/input/input_bindings.h"
#include "framework/injected.h"
#include "platform/graphics/draw_log.h"
#include "platform/machine/cursor.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

class DevConsoleTest : public testing::Test {
 protected:
  // Starts each test with a console at rest.
  DevConsoleTest() { Rest(); }
  // One test registers an input service, which would otherwise stay for the tests after it.
  ~DevConsoleTest() override { ServiceRegistry::Reset(); }

  void Rest() { runtime.Advance(0.5f, 0.05f); }
  // Runs only two frames, so the console is still moving afterwards. Open adds the rest that lets
  // it arrive.
  void Toggle() {
    Tap(KeyCode::BackQuote);
    runtime.Advance(0.1f, 0.05f);
  }
  // Also closes a console that is open, since the same key serves both ways.
  void Open() { Toggle(), Rest(); }
  // One frame handles the whole text, including control characters: "\r" runs the line, "\b"
  // deletes and "\t" completes.
  const std::string& Write(std::string_view text) {
    Type(text);
    runtime.Frame(0.05f);
    return DevConsole::InputLine();
  }
  const std::string& Hit(KeyCode key) {
    Tap(key);
    runtime.Advance(0.1f, 0.05f);
    return DevConsole::InputLine();
  }
  // Leaves out the first line of the output, which repeats the command after "> ". An exception
  // from the command goes on to the caller.
  static std::vector<std::string> Answer(const std::string& line) {
    DevConsole::ClearOutput();
    DevConsole::Execute(line);
    return {DevConsole::Output().begin() + 1, DevConsole::Output().end()};
  }

  // The console is made in this runtime, so the runtime has to be declared first.
  Runtime runtime;
  Ref<GameObject> console = Object::Instantiate(DevConsole::Prefab());
};

TEST_F(DevConsoleTest, OpensWithTheNewestLinesAndReceivesTheKeys) {
  ServiceRegistry::Instance().Register<IInputService>(std::make_shared<InputBindings>());
  for (int i = 0; i < 130; ++i) DevConsole::PrintLine(std::to_string(i));
  runtime.Frame(0.05f);
  EXPECT_EQ(DrawLog::Count(DrawKind::Gui), 0);

  Toggle();
  EXPECT_TRUE(InputBindings::Blocked());
  // The way down from 1.1 is 0.45 long and eased: 6t^5 - 15t^4 + 10t^3 is 0.016052 at t = 1/8.
  EXPECT_NEAR(console->GetTransform()->Position().Y, 1.1 - 0.45 * 0.016052, 1e-5)
      << "an eighth of the opening time has passed";
  Rest();
  const std::vector<DrawRecord>& drawn = DrawLog::Records();
  ASSERT_EQ(drawn.size(), 122u);  // 121 labels and the background
  EXPECT_THAT(drawn[1].Label, StartsWith("> "));
  EXPECT_NEAR(drawn[1].Area.Y, 0.35 * 1080, 0.01);
  EXPECT_EQ(drawn[2].Label, "129");
  EXPECT_NEAR(drawn[2].Area.Y, 0.325 * 1080, 0.01);
  EXPECT_EQ(drawn[121].Label, "10");

  // Both commands run within one frame, and the value of a switch may be written in capitals.
  Write("console.tall TRUE\rconsole.status true\r");
  EXPECT_NEAR(console->GetTransform()->Position().Y, 0.05, 1e-6);
  // This closes the console. What remains is the status label, where frames of 0.05 seconds make
  // 20 per second.
  Open();
  EXPECT_FALSE(InputBindings::Blocked());
  ASSERT_EQ(DrawLog::Records().size(), 1u);
  EXPECT_EQ(DrawLog::Records()[0].Label, "20 fps");
}

TEST_F(DevConsoleTest, IgnoresKeysWhileClosedAndRightAfterAToggle) {
  Write("quit\r");
  EXPECT_EQ(QuitRequests(), 0);
  EXPECT_TRUE(DevConsole::Output().empty());
  Toggle();
  // The console is still on its way, so the letter is lost.
  EXPECT_EQ(Write("a"), "");
  // Comes too soon after the first toggle and is ignored as well.
  Toggle();
  EXPECT_TRUE(DevConsole::IsOpen());
  Rest();
  Write("console.locked true\r");
  // Would close the console if it were not locked.
  Open();
  EXPECT_TRUE(DevConsole::IsOpen());
  Write("quit\r");
  EXPECT_EQ(QuitRequests(), 1);
}

TEST_F(DevConsoleTest, EscapeClosesItAndDoesNotOpenIt) {
  Open();
  Hit(KeyCode::Escape);
  EXPECT_FALSE(DevConsole::IsOpen());
  Rest();
  Hit(KeyCode::Escape);
  EXPECT_FALSE(DevConsole::IsOpen());
}

TEST_F(DevConsoleTest, TogglesRepeatedlyWhileTheCornerIsPressed) {
  // Just beside the corner, whose edge lies between 95 and 97 pixels from the left.
  MovePointer(97, 1070);
  PressMouse(0);
  runtime.Frame(0.1f);
  EXPECT_FALSE(DevConsole::IsOpen());
  MovePointer(95, 1070);
  runtime.Advance(0.4f, 0.1f);
  EXPECT_TRUE(DevConsole::IsOpen());
  // The button is still held, and a single further frame is enough for the next toggle.
  runtime.Frame(0.1f);
  EXPECT_FALSE(DevConsole::IsOpen());

  Cursor::LockState = CursorLockMode::Locked;  // as in a battle, where the mouse button fires
  runtime.Advance(0.4f, 0.1f);
  EXPECT_FALSE(DevConsole::IsOpen());
}

TEST_F(DevConsoleTest, LinesCanBeEditedAndRecalled) {
  DevConsole::AddCommand("silent", [](const std::string&) {});
  Open();
  // The first backspace meets an empty line and does nothing. The other two remove one whole
  // character each, though both take several bytes in UTF-8, and "b" follows the space that is
  // left.
  EXPECT_EQ(Write("\becho  a ü😀\b\bb"), "echo  a b");
  EXPECT_EQ(Write("\rnothing\r\rsilent\r"), "");
  EXPECT_THAT(DevConsole::Output(),
              ElementsAre("> echo  a b", "a b", "> nothing", HasSubstr("called nothing"), "> ", "> silent"));
  // Neither the unknown command nor the empty line is recalled. At the oldest line a further step
  // up stays where it is.
  EXPECT_EQ(Hit(KeyCode::UpArrow), "silent");
  EXPECT_EQ(Hit(KeyCode::UpArrow), "echo  a b");
  EXPECT_EQ(Hit(KeyCode::UpArrow), "echo  a b");
  EXPECT_EQ(Hit(KeyCode::DownArrow), "silent");
}

TEST_F(DevConsoleTest, TabCompletesNamesAndArguments) {
  Open();
  // Several matches are completed as far as they agree, and from there to the first of them. With
  // no match the next name in the alphabet is taken, so "d" gives "echo", and past the end the
  // last one, "variables".
  for (auto [typed, completed] :
       std::initializer_list<std::pair<std::string, std::string>>{{"", ""},
                                                                  {"con", "console."},
                                                                  {"console.", "console.locked"},
                                                                  {"console.t", "console.tall"},
                                                                  {"d", "echo"},
                                                                  {"zz", "variables"},
                                                                  {"console.tall fa", "console.tall false"},
                                                                  {"console.tall true", "console.tall true"}}) {
    // The backspaces clear what the case before has left; 30 are more than the longest line here.
    EXPECT_EQ(Write(std::string(30, '\b') + typed + "\t"), completed);
  }
  Write(std::string(30, '\b') + "he");
  EXPECT_EQ(Hit(KeyCode::Tab), "help");
}

TEST_F(DevConsoleTest, ShowsAndSetsVariables) {
  const auto speed = DevConsole::AddVariable("speed", "How fast", 3);
  EXPECT_THAT(Answer("speed"), ElementsAre("speed is 3"));
  EXPECT_THAT(Answer("speed -7"), ElementsAre("speed is now -7"));
  // With an argument too many the value is not set at all, and the old one is printed.
  EXPECT_THAT(Answer("speed 1 2"), ElementsAre(HasSubstr("ignored: 1"), "\"2\"", "speed is -7"));
  EXPECT_THROW(DevConsole::Execute("speed fast"), FormatError);
  EXPECT_EQ(speed->Value, -7);
  // The description starts after 50 characters: 5 for the name and 45 spaces.
  EXPECT_EQ(Answer("variables").back(), "speed" + std::string(45, ' ') + "How fast");
  DevConsole::RemoveVariable(*speed);
  EXPECT_THAT(Answer("speed"), ElementsAre(HasSubstr("called speed")));
}

TEST_F(DevConsoleTest, DuplicateNamesAreRefused) {
  test::ExpectErrors(1);
  // The first command stays in place; the new one would fail the test if "echo" reached it.
  DevConsole::AddCommand("echo", [](const std::string&) { FAIL(); });
  EXPECT_THAT(Answer("echo hello"), ElementsAre("hello"));
  EXPECT_EQ(DevConsole::AddVariable<int>("console.tall"), nullptr);
  // A name taken by the other kind throws, while a repeat within one kind is refused without an
  // exception.
  EXPECT_THROW(DevConsole::AddVariable<int>("echo"), DuplicateKeyError);
  EXPECT_THROW(DevConsole::AddCommand("console.tall", [](const std::string&) {}), DuplicateKeyError);
  EXPECT_EQ(Answer("variables").size(), 4u);
  EXPECT_EQ(Answer("help").size(), 10u);
  DevConsole::RemoveCommand("echo");
  // Removing the command frees its name for a variable.
  EXPECT_NE(DevConsole::AddVariable<int>("echo"), nullptr);
}

TEST_F(DevConsoleTest, HelpListsCommandsAndMissingArgumentsAreReported) {
  EXPECT_THAT(Answer("help trace.e"), ElementsAre(StartsWith("trace.error "), StartsWith("trace.exception ")));
  EXPECT_THAT(Answer("help echo"), ElementsAre("echo                      <text>   Prints the text"));
  // SplitArgs writes the messages about missing and surplus arguments itself, so the command needs
  // no output of its own.
  DevConsole::AddCommand("two", [](const std::string& line) { DevConsole::SplitArgs(line, 2); });
  EXPECT_THAT(Answer("two a"), ElementsAre("Arguments expected: 2, given: 1"));
  EXPECT_THAT(Answer("two a b"), ElementsAre());
  EXPECT_THAT(Answer("two a b c d"), ElementsAre(HasSubstr("ignored: 2"), "\"c\"", "\"d\""));
}

TEST_F(DevConsoleTest, ShowsTheLogAndTheLastStackTraces) {
  Debug::LogMessageReceived().Invoke("low\nfuel", "a\r\nb\n\n", LogType::Warning);
  Debug::LogMessageReceived().Invoke("no fuel", "", LogType::Error);
  EXPECT_THAT(DevConsole::Output(), ElementsAre("[warning] low fuel", "[error] no fuel"));
  EXPECT_THAT(Answer("trace.warning"), ElementsAre("1  a", "2  ", "3  b"));
  EXPECT_THAT(Answer("trace.error"), ElementsAre());
  DevConsole::Execute("console.log false");
  // Comes after the switch, because that command leaves its own line in the output.
  DevConsole::Execute("cls");
  Debug::Log("unseen");
  EXPECT_TRUE(DevConsole::Output().empty());
}

TEST_F(DevConsoleTest, AnInvalidArgumentLogsAWarning) {
  // Counts only the second failure: a wrong format in a typed line is a warning, other exceptions
  // are logged as such. Either way the input line is emptied.
  test::ExpectErrors(1);
  DevConsole::AddCommand("broken", [](const std::string&) { throw InvalidOperationError("broken"); });
  Open();
  EXPECT_EQ(Write("console.tall maybe\r"), "");
  EXPECT_THAT(DevConsole::Output().back(), StartsWith("[warning] FormatError"));
  EXPECT_EQ(Write("broken\r"), "");
  EXPECT_THAT(DevConsole::Output().back(), StartsWith("[exception] InvalidOperationError"));
}

}  // namespace
}  // namespace game
