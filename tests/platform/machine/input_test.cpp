/*
 * Checks how events of simulated devices reach a game. Helpers such as Press, Type, MovePointer
 * and Touch stand for the player, and the next Frame makes their effect visible through Input, so
 * the tests alternate between simulating, running a frame and asking. A key counts as down or up
 * for a single frame, while held lasts as long as the key is pressed. The last test does the same
 * for Screen, where some changes show at once and others need a frame.
 */
#include "platform/machine/input.h"

#include <gtest/gtest.h>

#include "platform/core/testing.h"
#include "platform/machine/application.h"
#include "platform/machine/screen.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

struct InputTest : testing::Test {
  void Frame() { runtime.Frame(0.1f); }
  Runtime runtime;
};

// The three questions are asked separately, because a key can be down and up in one frame without
// being held. Each word ends with a space, so the expected texts do as well.
std::string StateOf(KeyCode key) {  // for example "down held"
  std::string state;
  if (Input::GetKeyDown(key)) state += "down ";
  if (Input::GetKey(key)) state += "held ";
  if (Input::GetKeyUp(key)) state += "up ";
  return state;
}

}  // namespace

TEST_F(InputTest, KeysGoDownAndUpForOneFrame) {
  // An ordinary key, a modifier and a mouse button must behave alike.
  for (KeyCode key : {KeyCode::Space, KeyCode::LeftAlt, KeyCode::Mouse3}) {
    Press(key);
    EXPECT_EQ(StateOf(key), "") << "the key takes effect in the next frame";
    Frame();
    EXPECT_EQ(StateOf(key), "down held ");
    EXPECT_TRUE(Input::AnyKeyDown());
    // Pressing a key that is already held must not count as going down again.
    Press(key);
    Frame();
    EXPECT_EQ(StateOf(key), "held ");
    EXPECT_FALSE(Input::AnyKeyDown());
    Release(key);
    Frame();
    EXPECT_EQ(StateOf(key), "up ");
    Frame();
    EXPECT_EQ(StateOf(key), "");
    // A tap releases the key one frame after the press, unlike Press and Release in the same frame
    // below.
    Tap(key);
    Frame();
    EXPECT_EQ(StateOf(key), "down held ");
    Frame();
    EXPECT_EQ(StateOf(key), "up ");
    Press(key);
    Release(key);
    Frame();
    EXPECT_EQ(StateOf(key), "down up ") << "the key was pressed and released between two frames";
  }
  PressMouse(3);
  Frame();
  EXPECT_TRUE(Input::GetMouseButtonDown(3) && Input::GetMouseButton(3));
  EXPECT_FALSE(Input::GetKey(KeyCode::None));
}

TEST_F(InputTest, TypedTextIsAvailableWithItsKeys) {
  Type("4b\b\u00e9\r");
  Frame();
  EXPECT_EQ(Input::InputString(), "4b\b\u00e9\r");
  // Each typed character also presses and releases its key within the one frame.
  for (auto key : {KeyCode::Alpha4, KeyCode::B, KeyCode::Backspace, KeyCode::Return}) {
    EXPECT_EQ(StateOf(key), "down up ");
  }
  // This key yields the text "\r" without a call of Type.
  Press(KeyCode::KeypadEnter);
  Frame();
  EXPECT_EQ(Input::InputString(), "\r");
  Frame();
  EXPECT_EQ(Input::InputString(), "");
}

TEST_F(InputTest, AxesFollowKeysMouseAndTests) {
  Press(KeyCode::A);
  Frame();
  EXPECT_EQ(Input::GetAxis("Horizontal"), -1);
  // A is still held, so -1 and +1 cancel each other out.
  Press(KeyCode::RightArrow);
  Frame();
  EXPECT_EQ(Input::GetAxis("Horizontal"), 0);
  SetAxis("Vertical", 0.5f);
  MovePointer(10, 20);
  // Both moves fall into one frame, so the axis gets their sum, 10 + 5 = 15, times 0.05, while the
  // position is that of the last move.
  MovePointer(15, 30);
  Scroll(2);
  Frame();
  EXPECT_EQ(Input::GetAxis("Vertical"), 0.5f);
  EXPECT_FLOAT_EQ(Input::GetAxis("MouseX"), 15 * 0.05f);
  EXPECT_EQ(Input::GetAxis("MouseWheel"), 2);
  EXPECT_EQ(Input::MousePosition(), Vector3(15, 30, 0));
  Frame();
  EXPECT_EQ(Input::GetAxis("MouseY"), 0);

  Input::Define("Horn", {.Positive = {KeyCode::H}});
  Press(KeyCode::H);
  PressButton("Submit");
  Frame();
  EXPECT_TRUE(Input::GetButtonDown("Horn") && Input::GetButtonDown("Submit"));
  // H is still pressed here, but a button is down only in its first frame.
  Frame();
  EXPECT_FALSE(Input::GetButtonDown("Horn") || Input::GetButtonDown("Submit"));
  EXPECT_THROW(Input::GetAxis("Wings"), ArgumentError);
  EXPECT_THROW(Input::GetButtonDown("Wings"), ArgumentError);
}

TEST_F(InputTest, TouchesMove) {
  // Finger 1 comes first, yet it is found at index 1 below, so touches are ordered by finger and
  // not by arrival.
  Touch(1, {5, 5});
  Touch(0, {1, 1});
  Frame();
  Touch(1, {7, 5});
  Frame();
  EXPECT_EQ(Input::TouchCount(), 2);
  EXPECT_EQ(Input::GetTouch(1).DeltaPosition, Vector2(2, 0));
  ReleaseTouch(0);
  Frame();
  // With finger 0 gone, finger 1 moves up to index 0: an index is not the number of a finger.
  EXPECT_EQ(Input::GetTouch(0).Position, Vector2(7, 5));
  EXPECT_THROW(Input::GetTouch(1), IndexError);
}

TEST_F(InputTest, AFocusChangeIsReportedOnce) {
  struct Watcher : Behaviour {
    void OnApplicationFocus(bool hasFocus) override {
      // Noted before the exception, so that the call is counted although it fails.
      Told.push_back(hasFocus);
      throw InvalidOperationError("of one watcher");
    }
    std::vector<bool> Told;
  };
  auto watcher = GameObject::Create("Watcher")->AddComponent<Watcher>();
  std::vector<bool> told;
  Application::FocusChanged().AddListener([&](bool hasFocus) { told.push_back(hasFocus); });
  Frame();
  // The window has the focus already, so this must not be reported.
  Focus(true);
  Frame();
  Focus(false);
  Frame();
  Frame();
  Focus(true);
  Frame();
  EXPECT_EQ(told, (std::vector<bool>{false, true}));
  EXPECT_EQ(watcher->Told, told);
  // The watcher throws for each of the two changes, and the other listener is still told.
  test::ExpectErrors(2);
}

TEST_F(InputTest, KeysHaveNamesInAscendingOrder) {
  auto& keys = AllOf<KeyCode>();
  EXPECT_TRUE(std::is_sorted(keys.begin(), keys.end()));
  // Fixes the numbers of some keys, so that a key inserted in the middle of the enumeration cannot
  // shift the others unnoticed.
  const std::pair<KeyCode, int> numbers[] = {
      {KeyCode::Alpha9, 57}, {KeyCode::Z, 122},       {KeyCode::KeypadEnter, 271}, {KeyCode::PageDown, 281},
      {KeyCode::F15, 296},   {KeyCode::LeftAlt, 308}, {KeyCode::Mouse6, 329},      {KeyCode::BackQuote, 96}};
  for (auto [key, number] : numbers) EXPECT_EQ(static_cast<int>(key), number) << NameOf(key);
  EXPECT_EQ(ParseName<KeyCode>("Keypad0"), KeyCode::Keypad0);
}

TEST_F(InputTest, TheWindowSizeChangesImmediately) {
  EXPECT_EQ(Screen::CurrentResolution().ToText(), "1920 x 1080 @ 60Hz");
  Screen::SetResolution(1280, 720, FullScreenMode::FullScreenWindow);
  EXPECT_TRUE(Screen::FullScreen());
  EXPECT_EQ(Screen::Width(), 1280);
  EXPECT_EQ(Screen::CurrentResolution().Height, 720);
  EXPECT_EQ(ResolutionCalls(), (std::vector<ResolutionCall>{{1280, 720, FullScreenMode::FullScreenWindow, 0}}));
  // In full screen, the current resolution is the one that was set; in a window it is that of the
  // display, so the height returns from 720 to 1080.
  Screen::SetFullScreen(false);
  EXPECT_EQ(Screen::CurrentResolution().Height, 1080);
  Resize(800, 600);
  Frame();
  EXPECT_EQ(Screen::Height(), 600);

  ScreenData().Displays.push_back({"Television", 3840, 2160});
  // The move ends only in the next frame, and until then the window is still on the first display.
  auto move = Screen::MoveMainWindowTo({"Television", 3840, 2160}, {});
  EXPECT_EQ(Screen::MainWindowDisplayInfo().Name, "Display 1");
  Frame();
  EXPECT_TRUE(move->IsDone());
  EXPECT_EQ(Screen::MainWindowDisplayInfo().Name, "Television");
  EXPECT_EQ(Display::SystemWidth(), 3840);
}
