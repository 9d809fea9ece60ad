/*
 * Tests the window against SDL itself: events go into the SDL queue, and the checks read either
 * the state that the game sees or the state of SDL. One Step is a round of the main loop:
 * TakeEvents delivers the events, the runtime runs a frame, and FollowGame hands the wishes of the
 * game to SDL. An event therefore shows in the game within its Step, while a wish reaches SDL at
 * the end of a Step and acts back on the game in the next.
 */
#include "platform/machine/window.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/machine/testing.h"
#include "platform/machine/text_entry.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

/// Opens a window on a simulated desktop, which is never visible.
struct WindowTest : testing::Test {
  // The variable must be set before Window::Open, because SDL chooses its video driver when its
  // video part starts.
  WindowTest() {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    window = Window::Open();
    Step();  // handles the first events of the new window
  }

  void Step() {
    window->TakeEvents();
    runtime.Frame(0.1f);
    window->FollowGame();
  }
  // Events that a test pushes before this call are still in the queue, so they are handled in the
  // same Step, in their order.
  void Happens(SDL_Event event) {
    SDL_PushEvent(&event);
    Step();
  }
  static SDL_Event Key(bool isDown, SDL_Scancode place, SDL_Keycode letter, bool isRepeated = false) {
    SDL_Event event{.key = {.type = isDown ? SDL_KEYDOWN : SDL_KEYUP, .repeat = isRepeated}};
    event.key.keysym = {.scancode = place, .sym = letter};
    return event;
  }
  static SDL_Event Motion(int x, int y, int byX, int byY) {
    return {.motion = {.type = SDL_MOUSEMOTION, .x = x, .y = y, .xrel = byX, .yrel = byY}};
  }

  Runtime runtime;
  std::unique_ptr<Window> window;
};

}  // namespace

// GetKeyDown goes by the place of a key, GetLetterDown by the sign that the layout puts there. A
// sign that is no known letter falls back to the place: 0x446 on the W key counts as W, but 'z'
// there gives Z.
TEST_F(WindowTest, KeysHaveAPositionAndALetter) {
  struct Case {
    SDL_Scancode Place;
    SDL_Keycode Sign;
    KeyCode Expected, Letter;
  };
  using enum KeyCode;
  for (auto [place, sign, expected, letter] : {Case{SDL_SCANCODE_W, 'w', W, W},
                                               {SDL_SCANCODE_W, 'z', W, Z},    // French
                                               {SDL_SCANCODE_W, 0x446, W, W},  // Russian
                                               {SDL_SCANCODE_2, 0xe9, Alpha2, Alpha2},
                                               {SDL_SCANCODE_NONUSBACKSLASH, '<', Less, Less},
                                               {SDL_SCANCODE_RETURN, SDLK_RETURN, Return, Return},
                                               {SDL_SCANCODE_LEFT, SDLK_LEFT, LeftArrow, LeftArrow},
                                               {SDL_SCANCODE_F10, SDLK_F10, F10, F10},
                                               {SDL_SCANCODE_KP_3, SDLK_KP_3, Keypad3, Keypad3},
                                               {SDL_SCANCODE_KP_0, SDLK_KP_0, Keypad0, Keypad0},
                                               {SDL_SCANCODE_RCTRL, SDLK_RCTRL, RightControl, RightControl}}) {
    Happens(Key(true, place, sign));
    EXPECT_TRUE(Input::GetKeyDown(expected)) << NameOf(expected);
    EXPECT_TRUE(Input::GetLetterDown(letter)) << NameOf(letter);
    // The release carries no sign, so it must be matched by its place alone.
    Happens(Key(false, place, SDLK_UNKNOWN));  // the layout may have changed while the key was down
    EXPECT_TRUE(Input::GetKeyUp(expected)) << NameOf(expected);
  }
}

TEST_F(WindowTest, LosingTheFocusReleasesKeysAndPointer) {
  const auto place = Input::MousePosition();
  Cursor::LockState = CursorLockMode::Locked;
  Step();
  Happens({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT}});
  Happens(Key(true, SDL_SCANCODE_W, 'w'));
  EXPECT_TRUE(SDL_GetRelativeMouseMode());
  Happens({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
  EXPECT_FALSE(Input::GetMouseButton(0));
  EXPECT_FALSE(Input::GetKey(KeyCode::W));
  EXPECT_FALSE(SDL_GetRelativeMouseMode()) << "another window needs the pointer";
  Happens(Motion(130, 60, 30, 10));
  EXPECT_EQ(Input::GetAxis("MouseX"), 0);
  EXPECT_EQ(Input::MousePosition(), place);
  const SDL_Event letGo{.button = {.type = SDL_MOUSEBUTTONUP, .button = SDL_BUTTON_LEFT}};
  Happens(letGo);
  EXPECT_FALSE(Input::GetMouseButton(0));
  Happens({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_GAINED}});
  EXPECT_TRUE(SDL_GetRelativeMouseMode());
  // This event had no effect while the focus was away. Now a release without a press stands for a
  // click: the button is down for this frame and up in the next.
  Happens(letGo);
  EXPECT_TRUE(Input::GetMouseButtonDown(0)) << "SDL hides the first press after a release outside of the window";
  Step();
  EXPECT_FALSE(Input::GetMouseButton(0));
}

TEST_F(WindowTest, TheFirstClickAfterAFocusChangeUpdatesThePointer) {
  Happens(Motion(100, 50, 0, 0));
  Happens({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
  Happens({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_GAINED}});
  // No motion event precedes the click, so the position must come from the button event. SDL
  // counts y from the top, the game from the bottom.
  Happens({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 300, .y = 20}});
  EXPECT_TRUE(Input::GetMouseButtonDown(0));
  EXPECT_EQ(Input::MousePosition(), Vector3(300, static_cast<float>(Screen::Height() - 1 - 20), 0));
}

TEST_F(WindowTest, SharesTheClipboardOfTheDesktop) {
  const auto onDesktop = [] {
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), &SDL_free);
    return std::string(text.get());
  };
  Clipboard::Text = "from the game";
  Step();
  EXPECT_EQ(onDesktop(), "from the game");
  SDL_SetClipboardText("from elsewhere");
  SDL_Event paste = Key(true, SDL_SCANCODE_PERIOD, 'v');  // some keyboard layouts have the V on this key
  paste.key.keysym.mod = KMOD_LCTRL;
  // The text is fetched in the Step that handles the paste. FollowGame at its end must not put the
  // older text of the game back.
  Happens(paste);
  EXPECT_EQ(*Clipboard::Text, "from elsewhere");
  EXPECT_EQ(onDesktop(), "from elsewhere");
}

TEST_F(WindowTest, TextInputIsActiveOnlyWhileATextIsEdited) {
  EXPECT_FALSE(SDL_IsTextInputActive()) << "an input method would intercept the keys for driving";
  TextEntry::Begin(this);
  Step();
  EXPECT_TRUE(SDL_IsTextInputActive());
  Happens({.edit = {.type = SDL_TEXTEDITING, .text = "\u304b"}});
  EXPECT_EQ(*TextEntry::Unfinished, "\u304b");
  TextEntry::End(this);
  Step();
  EXPECT_FALSE(SDL_IsTextInputActive());
  EXPECT_EQ(*TextEntry::Unfinished, "");
}

TEST_F(WindowTest, TheDisplayStaysOnWhenRequested) {
  // SDL turns the screen saver off by default, so this also checks that an open window allows it
  // again.
  EXPECT_TRUE(SDL_IsScreenSaverEnabled());
  Screen::KeepsAwake = true;
  Step();
  EXPECT_FALSE(SDL_IsScreenSaverEnabled());
}

// Both events arrive in one Step. The release has to wait for the next one, or the frame would
// never see the press.
TEST_F(WindowTest, AShortPressLastsForAFrame) {
  SDL_Event down = Key(true, SDL_SCANCODE_T, 't');
  SDL_PushEvent(&down);
  Happens(Key(false, SDL_SCANCODE_T, 't'));
  EXPECT_TRUE(Input::GetKey(KeyCode::T));
  Step();
  EXPECT_FALSE(Input::GetKey(KeyCode::T));
}

// Ctrl went down a frame earlier, so it is no short press itself. Its release must wait all the
// same, or the frame would see C without Ctrl.
TEST_F(WindowTest, CtrlCCopiesEvenIfReleasedWithinAFrame) {
  Happens(Key(true, SDL_SCANCODE_LCTRL, SDLK_LCTRL));
  for (bool isDown : {true, false}) {
    SDL_Event event = Key(isDown, SDL_SCANCODE_C, 'c');
    SDL_PushEvent(&event);
  }
  Happens(Key(false, SDL_SCANCODE_LCTRL, SDLK_LCTRL));
  EXPECT_TRUE(Input::GetKeyDown(KeyCode::C) && Input::GetKey(KeyCode::LeftControl));
  Step();
  EXPECT_FALSE(Input::GetKey(KeyCode::LeftControl));
}

// The queue holds down, up, down: a release that waits for the next frame must not end the second
// press.
TEST_F(WindowTest, AKeyPressedTwiceInAFrameStaysHeld) {
  for (bool isDown : {true, false}) {
    SDL_Event event = Key(isDown, SDL_SCANCODE_W, 'w');
    SDL_PushEvent(&event);
  }
  Happens(Key(true, SDL_SCANCODE_W, 'w'));
  for (int frame = 0; frame < 3; ++frame, Step()) EXPECT_TRUE(Input::GetKey(KeyCode::W)) << frame;
  Happens(Key(false, SDL_SCANCODE_W, 'w'));
  EXPECT_FALSE(Input::GetKey(KeyCode::W));
}

TEST_F(WindowTest, FindsItsDisplayWhenDisplaysAreAddedOrRemoved) {
  const std::string name = Screen::MainWindowDisplayInfo().Name;
  Happens({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_DISPLAY_CHANGED, .data1 = 1}});
  EXPECT_EQ(Screen::MainWindowDisplayInfo().Name, name);
  // The extra entry shifts the others, so an index kept from before would name the wrong display.
  // After the event, the window must be matched with its own display again.
  ScreenData().Displays.insert(ScreenData().Displays.begin(), {"Gone", 640, 480});
  Happens({.display = {.type = SDL_DISPLAYEVENT, .event = SDL_DISPLAYEVENT_DISCONNECTED}});
  EXPECT_EQ(Screen::MainWindowDisplayInfo().Name, name);
}

TEST_F(WindowTest, TypedTextDependsOnTheLayoutNotOnTheKeys) {
  TextEntry::Begin(this);
  Step();
  Happens({.text = {.type = SDL_TEXTINPUT, .text = "\u00fcb"}});
  EXPECT_EQ(Input::InputString(), "\u00fcb");
  Happens(Key(true, SDL_SCANCODE_BACKSPACE, SDLK_BACKSPACE));
  Happens(Key(true, SDL_SCANCODE_BACKSPACE, SDLK_BACKSPACE, true));
  EXPECT_EQ(Input::InputString(), "\b") << "a held key repeats";
  EXPECT_FALSE(Input::GetKeyDown(KeyCode::Backspace));
}

TEST_F(WindowTest, ALockedPointerReportsOnlyItsMovement) {
  const auto top = static_cast<float>(Screen::Height() - 1);
  Happens(Motion(100, 50, 100, 50));
  EXPECT_EQ(Input::MousePosition(), Vector3(100, top - 50, 0));
  Cursor::LockState = CursorLockMode::Locked;
  Step();
  // 30 pixels to the right give 1.5 and 10 pixels down give -0.5, so a pixel counts 0.05 and the
  // vertical axis points up.
  Happens(Motion(130, 60, 30, 10));
  EXPECT_EQ(Input::MousePosition(), Vector3(100, top - 50, 0));
  EXPECT_FLOAT_EQ(Input::GetAxis("MouseX"), 1.5f);
  EXPECT_FLOAT_EQ(Input::GetAxis("MouseY"), -0.5f);
  Cursor::LockState = CursorLockMode::None;
  // The first Step frees the pointer only at its end. Motion events that SDL sends because of this
  // arrive in the second and must not count.
  Step();
  Step();
  EXPECT_EQ(Input::MousePosition(), Vector3(100, top - 50, 0));
  EXPECT_EQ(Input::GetAxis("MouseX"), 0) << "unlocking does not move the pointer";

  Happens({.wheel = {.type = SDL_MOUSEWHEEL, .preciseY = -2}});
  EXPECT_EQ(Input::GetAxis("MouseWheel"), -2);
  Happens({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_RIGHT}});
  EXPECT_TRUE(Input::GetMouseButtonDown(1));
}

TEST_F(WindowTest, GameAndPlayerCanChangeItsSize) {
  SDL_Window* shown = SDL_GetWindowFromID(1);
  auto sizeOf = [&] {
    int width = 0, height = 0;
    SDL_GetWindowSize(shown, &width, &height);
    return std::pair(width, height);
  };
  ASSERT_TRUE(shown);
  Screen::SetResolution(640, 360, false);
  // The first Step resizes the window at its end, and the second takes the events that follow from
  // it.
  Step();
  Step();
  EXPECT_EQ(sizeOf(), std::pair(1024, 640)) << "the screens of the game support no smaller window";
  EXPECT_EQ(Screen::Width(), 1024);
  SDL_SetWindowSize(shown, 1040, 700);
  Step();
  EXPECT_EQ(Screen::Width(), 1040);
  EXPECT_EQ(Screen::Height(), 700);
  // In a further Step, FollowGame must not restore the size that the game requested earlier.
  Step();
  EXPECT_EQ(sizeOf(), std::pair(1040, 700));

  Screen::SetResolution(10'000, 660, false);
  Step();
  Step();
  EXPECT_LT(Screen::Width(), 10'000) << "no larger than the desktop";
  EXPECT_EQ(sizeOf(), std::pair(Screen::Width(), 660));
}

TEST_F(WindowTest, HasTheNameOfTheGame) {
  Window::SetTitle("Tour");
  Window::SetIcon(std::vector<Color32>(16));
  Step();
  EXPECT_STREQ(SDL_GetWindowTitle(SDL_GetWindowFromID(1)), "Tour");
}

TEST_F(WindowTest, PicturesFillTheWindow) {
  const std::vector<Color32> rows{{10, 20, 30}, {200, 100, 50}};  // from bottom to top
  std::vector<Color32> prepared = rows;
  Window::Prepare(1, prepared);
  window->Show(1, 2, prepared);
  std::vector<Color32> shown(static_cast<std::size_t>(Screen::Width()) * static_cast<std::size_t>(Screen::Height()));
  SDL_Renderer* renderer = SDL_GetRenderer(SDL_GetWindowFromID(1));
  ASSERT_EQ(SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_RGBA32, shown.data(), 4 * Screen::Width()), 0);
  // SDL returns the pixels from the top down, while the picture starts with its bottom row, so the
  // first pixel has the colour of rows[1].
  EXPECT_EQ(shown.front(), rows[1]);
  EXPECT_EQ(shown.back(), rows[0]);
}

TEST_F(WindowTest, ClosingItQuits) {
  Happens({.type = SDL_QUIT});
  // The quit event was handled in the Step before, so this frame reports the end by returning
  // false.
  EXPECT_FALSE(runtime.Frame(0.1f));
}
