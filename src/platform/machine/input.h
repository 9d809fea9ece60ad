#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/fields.h"
#include "platform/core/vector.h"

namespace platform {

// clang-format off
enum class KeyCode {  // a position on the keyboard, with the name that the key has on an English keyboard
  None = 0, Backspace = 8, Tab = 9, Return = 13, Escape = 27, Space = 32, Quote = 39, Plus = 43, Comma = 44, Minus = 45,
  Period = 46, Slash = 47,
  Alpha0 = 48, Alpha1, Alpha2, Alpha3, Alpha4, Alpha5, Alpha6, Alpha7, Alpha8, Alpha9,
  Semicolon = 59, Less = 60, Equals = 61, LeftBracket = 91, Backslash = 92, RightBracket = 93, BackQuote = 96,
  A = 97, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Delete = 127,
  Keypad0 = 256, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
  KeypadPeriod = 266, KeypadDivide, KeypadMultiply, KeypadMinus, KeypadPlus, KeypadEnter,
  UpArrow = 273, DownArrow, RightArrow, LeftArrow, Insert, Home, End, PageUp, PageDown,
  F1 = 282, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, F13, F14, F15,
  RightShift = 303, LeftShift, RightControl, LeftControl, RightAlt, LeftAlt,
  Mouse0 = 323, Mouse1, Mouse2, Mouse3, Mouse4, Mouse5, Mouse6
};
NAMES(KeyCode,
  None, Backspace, Tab, Return, Escape, Space, Quote, Plus, Comma, Minus, Period, Slash,
  Alpha0, Alpha1, Alpha2, Alpha3, Alpha4, Alpha5, Alpha6, Alpha7, Alpha8, Alpha9,
  Semicolon, Less, Equals, LeftBracket, Backslash, RightBracket, BackQuote,
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Delete,
  Keypad0, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
  KeypadPeriod, KeypadDivide, KeypadMultiply, KeypadMinus, KeypadPlus, KeypadEnter,
  UpArrow, DownArrow, RightArrow, LeftArrow, Insert, Home, End, PageUp, PageDown,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, F13, F14, F15,
  RightShift, LeftShift, RightControl, LeftControl, RightAlt, LeftAlt,
  Mouse0, Mouse1, Mouse2, Mouse3, Mouse4, Mouse5, Mouse6)
// clang-format on

struct TouchPoint {
  Vector2 Position, DeltaPosition;
};

/// Defines the sources of a named axis or button. Keys change the axis to -1, 0 or 1 at once.
struct InputAxis {
  enum class Device { None, MouseX, MouseY, MouseWheel };
  std::vector<KeyCode> Positive, Negative = {};  // a button only uses `Positive`
  Device From = Device::None;
};

/// Describes one input event since the last frame.
struct InputEvent {
  enum class Kind { KeyDown, KeyRepeat, KeyUp, MouseDown, MouseUp, PointerMove, Scroll, Text };
  Kind What;
  KeyCode Key = KeyCode::None;  // also set for mouse buttons
  Vector2 Position = {};        // position of the pointer, in pixels from the bottom left
  Vector2 Delta = {};           // movement of the pointer or the wheel
  std::string Text = {};        // one typed character
  KeyCode Letter = Key;         // letter of this key on the player's keyboard
};

/// Gives the state of keyboard, mouse and touch at the beginning of the frame.
struct Input {
  static bool GetKey(KeyCode key);
  static bool GetKeyDown(KeyCode key);  // true for one frame, as is GetKeyUp
  static bool GetKeyUp(KeyCode key);
  static bool GetLetterDown(KeyCode letter);  // for the key that has this letter on the player's keyboard
  /// Text on the key of the player's keyboard; empty if an English keyboard has the same.
  static std::string LabelOf(KeyCode key);
  static bool GetMouseButton(int button);  // 0 to 6, as in KeyCode::Mouse0 to Mouse6
  static bool GetMouseButtonDown(int button);
  static bool GetMouseButtonUp(int button);
  static bool GetButtonDown(std::string_view name);  // throws ArgumentError for an unknown name, as does GetAxis
  static float GetAxis(std::string_view name);
  static bool AnyKeyDown();
  static Vector3 MousePosition();           // pixels from the bottom left; z is 0
  static const std::string& InputString();  // text typed in this frame, with backspace (8), tab, CR and LF
  static int TouchCount();
  static TouchPoint GetTouch(int index);
  static const std::vector<InputEvent>& Events();  // events of this frame, in order

  static void Define(std::string name, InputAxis axis);  // replaces an axis with the same name
};

}  // namespace platform
