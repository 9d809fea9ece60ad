#include "platform/machine/window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>
#include <set>

#include "platform/core/debug.h"
#include "platform/core/per_run.h"
#include "platform/core/text.h"
#include "platform/machine/application.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/machine/screen.h"
#include "platform/machine/screen_saver.h"
#include "platform/machine/testing.h"
#include "platform/machine/text_entry.h"

namespace platform {
namespace {

struct KeyRow {  // keys whose codes are consecutive in SDL and in KeyCode
  SDL_Scancode First;
  int Count;
  KeyCode Code;
};
// clang-format off
constexpr KeyRow keyRows[] = {
    {SDL_SCANCODE_RETURN, 1, KeyCode::Return}, {SDL_SCANCODE_ESCAPE, 1, KeyCode::Escape},
    {SDL_SCANCODE_BACKSPACE, 1, KeyCode::Backspace}, {SDL_SCANCODE_TAB, 1, KeyCode::Tab},
    {SDL_SCANCODE_SPACE, 1, KeyCode::Space}, {SDL_SCANCODE_DELETE, 1, KeyCode::Delete},
    {SDL_SCANCODE_NONUSBACKSLASH, 1, KeyCode::Less},
    {SDL_SCANCODE_A, 26, KeyCode::A}, {SDL_SCANCODE_1, 9, KeyCode::Alpha1}, {SDL_SCANCODE_0, 1, KeyCode::Alpha0},
    {SDL_SCANCODE_MINUS, 1, KeyCode::Minus}, {SDL_SCANCODE_EQUALS, 1, KeyCode::Equals},
    {SDL_SCANCODE_LEFTBRACKET, 1, KeyCode::LeftBracket}, {SDL_SCANCODE_RIGHTBRACKET, 1, KeyCode::RightBracket},
    {SDL_SCANCODE_BACKSLASH, 1, KeyCode::Backslash}, {SDL_SCANCODE_SEMICOLON, 1, KeyCode::Semicolon},
    {SDL_SCANCODE_APOSTROPHE, 1, KeyCode::Quote}, {SDL_SCANCODE_GRAVE, 1, KeyCode::BackQuote},
    {SDL_SCANCODE_COMMA, 1, KeyCode::Comma}, {SDL_SCANCODE_PERIOD, 1, KeyCode::Period},
    {SDL_SCANCODE_SLASH, 1, KeyCode::Slash}, {SDL_SCANCODE_F1, 12, KeyCode::F1}, {SDL_SCANCODE_F13, 3, KeyCode::F13},
    {SDL_SCANCODE_KP_1, 9, KeyCode::Keypad1}, {SDL_SCANCODE_KP_0, 1, KeyCode::Keypad0},
    {SDL_SCANCODE_KP_PERIOD, 1, KeyCode::KeypadPeriod}, {SDL_SCANCODE_KP_DIVIDE, 1, KeyCode::KeypadDivide},
    {SDL_SCANCODE_KP_MULTIPLY, 1, KeyCode::KeypadMultiply}, {SDL_SCANCODE_KP_MINUS, 1, KeyCode::KeypadMinus},
    {SDL_SCANCODE_KP_PLUS, 1, KeyCode::KeypadPlus}, {SDL_SCANCODE_KP_ENTER, 1, KeyCode::KeypadEnter},
    {SDL_SCANCODE_UP, 1, KeyCode::UpArrow}, {SDL_SCANCODE_DOWN, 1, KeyCode::DownArrow},
    {SDL_SCANCODE_RIGHT, 1, KeyCode::RightArrow}, {SDL_SCANCODE_LEFT, 1, KeyCode::LeftArrow},
    {SDL_SCANCODE_INSERT, 1, KeyCode::Insert}, {SDL_SCANCODE_HOME, 1, KeyCode::Home},
    {SDL_SCANCODE_END, 1, KeyCode::End}, {SDL_SCANCODE_PAGEUP, 1, KeyCode::PageUp},
    {SDL_SCANCODE_PAGEDOWN, 1, KeyCode::PageDown},
    {SDL_SCANCODE_LSHIFT, 1, KeyCode::LeftShift}, {SDL_SCANCODE_RSHIFT, 1, KeyCode::RightShift},
    {SDL_SCANCODE_LCTRL, 1, KeyCode::LeftControl}, {SDL_SCANCODE_RCTRL, 1, KeyCode::RightControl},
    {SDL_SCANCODE_LALT, 1, KeyCode::LeftAlt}, {SDL_SCANCODE_RALT, 1, KeyCode::RightAlt}};
// clang-format on

KeyCode PlaceOf(SDL_Scancode key) {
  for (const KeyRow& row : keyRows) {
    const int place = key - row.First;
    if (place >= 0 && place < row.Count) return static_cast<KeyCode>(static_cast<int>(row.Code) + place);
  }
  return KeyCode::None;
}

/// Returns the letter of the key on the player's keyboard. If KeyCode has no such letter, returns the English one.
KeyCode LetterOf(const SDL_Keysym& key) {
  const auto written = static_cast<KeyCode>(key.sym);
  return key.sym < 128 && !NameOf(written).empty() ? written : PlaceOf(key.scancode);
}

/// Returns the texts of keys that differ from an English keyboard. Digits are left out, and so are letters of other
/// scripts: their keyboards also have the Latin ones.
std::map<KeyCode, std::string> Labels() {
  std::map<KeyCode, std::string> labels;
  for (const KeyRow& row : keyRows) {
    for (int i = 0; i < row.Count; ++i) {
      const auto key = static_cast<KeyCode>(static_cast<int>(row.Code) + i);
      const SDL_Keycode sign = SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(row.First + i));
      constexpr SDL_Keycode endOfLatin = 0x250;
      const bool isDigit = key >= KeyCode::Alpha0 && key <= KeyCode::Alpha9;
      if (isDigit || key >= KeyCode::Delete || sign <= ' ' || sign >= endOfLatin || sign == static_cast<int>(key))
        continue;
      const std::string written = ToText(static_cast<char32_t>(sign)), large = ToUpper(written);
      labels[key] = TextLength(large) == TextLength(written) ? large : written;
    }
  }
  return labels;
}

KeyCode KeyOf(const SDL_MouseButtonEvent& event) {
  if (event.button == SDL_BUTTON_RIGHT) return KeyCode::Mouse1;
  if (event.button == SDL_BUTTON_MIDDLE) return KeyCode::Mouse2;
  return static_cast<KeyCode>(static_cast<int>(KeyCode::Mouse0) + std::min(event.button - 1, 6));
}

/// Holds the title and icon that the window shows on the desktop.
struct Sign {
  std::string Title;
  std::vector<Color32> Icon;
  bool IsNew = false;
  bool IsCalled = false;  // the window must come to the front
};
PerRun<Sign> sign;
PerRun<EngineEvent<bool>> minimizedChanged;

/// Returns the scale that the user has chosen for all programs. SDL does not read this setting.
float ScaleOfDesktop() {
  constexpr std::string_view key = "Xft.dpi:";
  void* const library = SDL_LoadObject("libX11.so.6");
  if (!library) return 1;
  ScopeExit unload([=] { SDL_UnloadObject(library); });
  const auto open = reinterpret_cast<void* (*)(const char*)>(SDL_LoadFunction(library, "XOpenDisplay"));
  const auto read = reinterpret_cast<const char* (*)(void*)>(SDL_LoadFunction(library, "XResourceManagerString"));
  const auto close = reinterpret_cast<int (*)(void*)>(SDL_LoadFunction(library, "XCloseDisplay"));
  void* const display = open && read && close ? open(nullptr) : nullptr;
  if (!display) return 1;
  ScopeExit leave([=] { close(display); });
  const char* const resources = read(display);
  const std::string_view all = resources ? resources : "";
  const std::size_t place = all.find(key);
  if (place == all.npos) return 1;
  const std::string_view line = all.substr(place + key.size(), all.find('\n', place) - place - key.size());
  constexpr float plainDots = 96, largestScale = 4;
  float dots = 0;  // dots per inch
  return TryParseFloat(Trim(line), dots) ? std::clamp(dots / plainDots, 1.0f, largestScale) : 1;
}

class DesktopWindow final : public Window {
 public:
  DesktopWindow() {
    // On X11, the software renderer is the fastest way to show finished pixels.
    if (SDL_GetCurrentVideoDriver() == std::string_view("x11")) {
      SDL_SetHint(SDL_HINT_RENDER_DRIVER, "software");
      SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    }
    // Leaves the desktop's effects on, because the desktop itself skips them for full-screen windows.
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    DescribeDisplays();
    SDL_Rect free{0, 0, 1280, 720};  // area of the desktop without its bars
    SDL_GetDisplayUsableBounds(0, &free);
    free.h -= TitleBarHeight;  // the sizes below do not include the title bar
    ScreenData().Width = shape.Width = std::min(free.w, 1280);
    ScreenData().Height = shape.Height = std::min(free.h, 720);
    window = SDL_CreateWindow(sign->Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, shape.Width,
                              shape.Height, SDL_WINDOW_RESIZABLE);
    if (window) SDL_SetWindowMinimumSize(window, std::min(free.w, SmallestWidth), std::min(free.h, SmallestHeight));
    renderer = window ? SDL_CreateRenderer(window, -1, 0) : nullptr;
    SDL_StopTextInput();  // SDL starts with text input enabled
    SetLabels(Labels());
  }
  ~DesktopWindow() override {
    if (pointer) SDL_FreeCursor(pointer);
    if (renderer) SDL_DestroyRenderer(renderer);  // SDL_Quit does not destroy the renderer
    SDL_Quit();
  }
  bool IsOpen() const { return renderer; }

  void TakeEvents() override {
    justPressed.clear();
    for (KeyCode key : std::exchange(releasedAtOnce, {})) Release(key);
    for (SDL_Event event; SDL_PollEvent(&event);) Take(event);
  }

  void FollowGame() override {
    if (std::exchange(sign->IsNew, false)) ShowSign();
    if (std::exchange(sign->IsCalled, false)) {
      if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
      SDL_RaiseWindow(window);
    }
    FollowScreen();
    FollowDesktop();
    FollowCursor();
    FollowWriting();
    FollowClipboard();
    const bool staysOn = *Screen::KeepsAwake && hasFocus;
    if (staysOn == static_cast<bool>(SDL_IsScreenSaverEnabled())) AllowScreenSaver(window, !staysOn);
  }

  bool IsSeen() const override { return !(SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)); }

  void Show(int width, int height, std::span<const Color32> pixels) override {
    int shownWidth = 0, shownHeight = 0;
    if (texture) SDL_QueryTexture(texture, nullptr, nullptr, &shownWidth, &shownHeight);
    if (width != shownWidth || height != shownHeight) {
      if (texture) SDL_DestroyTexture(texture);
      texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_BGRA32, SDL_TEXTUREACCESS_STREAMING, width, height);
    }
    if (!texture) return;
    SDL_UpdateTexture(texture, nullptr, pixels.data(), width * static_cast<int>(sizeof(Color32)));
    if (shape.IsFull) SDL_RenderClear(renderer);  // clears the bars next to the picture
    SDL_RenderCopy(renderer, texture, nullptr, nullptr);
    SDL_RenderPresent(renderer);
  }

  void SetPointer(int width, std::vector<Color32> pixels, Vector2 hotspot) override {
    SDL_Cursor* const old = std::exchange(pointer, nullptr);
    if (!pixels.empty()) {
      Prepare(width, pixels);
      SDL_Surface* const surface = Surface(width, pixels);
      pointer = SDL_CreateColorCursor(surface, static_cast<int>(hotspot.X), static_cast<int>(hotspot.Y));
      SDL_FreeSurface(surface);
    }
    SDL_SetCursor(pointer ? pointer : SDL_GetDefaultCursor());
    if (old) SDL_FreeCursor(old);
  }

 private:
  static constexpr int TitleBarHeight = 40;  // a little more than most desktops need
  // Smallest size that the screens of the game support.
  static constexpr int SmallestWidth = 1024, SmallestHeight = 640;

  struct Shape {
    int Width = 0, Height = 0;
    bool IsFull = false, IsMaximized = false;
    std::size_t Display = 0;
    bool operator==(const Shape&) const = default;
  };

  /// Updates the index of the window's display, because displays can be added and removed.
  void FindDisplay() {
    DescribeDisplays();
    ScreenData().Display = shape.Display = static_cast<std::size_t>(std::max(0, SDL_GetWindowDisplayIndex(window)));
  }

  static void DescribeDisplays() {
    if (SDL_GetNumVideoDisplays() < 1) return;  // for a moment, while the user switches displays
    ScreenTable& screen = ScreenData();
    screen.Displays.clear();
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i) {
      SDL_DisplayMode desktop{};
      SDL_GetDesktopDisplayMode(i, &desktop);
      screen.Displays.push_back({SDL_GetDisplayName(i), desktop.w, desktop.h});
      if (desktop.refresh_rate > 0) screen.Displays.back().RefreshRate = desktop.refresh_rate;
    }
    screen.Resolutions.clear();
    for (int i = SDL_GetNumDisplayModes(0) - 1; i >= 0; --i) {  // SDL lists the largest mode first
      SDL_DisplayMode mode{};
      SDL_GetDisplayMode(0, i, &mode);
      // Skip modes that are larger than the display, because the picture would be shrunk.
      if (mode.w > screen.Displays[0].Width || mode.h > screen.Displays[0].Height) continue;
      const Resolution resolution{mode.w, mode.h, static_cast<std::uint32_t>(mode.refresh_rate)};
      if (screen.Resolutions.empty() || screen.Resolutions.back() != resolution)
        screen.Resolutions.push_back(resolution);
    }
    SDL_GetDisplayDPI(0, nullptr, &screen.Dpi, nullptr);
    screen.Scale = ScaleOfDesktop();
  }

  void Take(const SDL_Event& event) {
    switch (event.type) {
      case SDL_QUIT:
        return Application::Quit();
      case SDL_WINDOWEVENT:
        return Take(event.window);
      case SDL_DISPLAYEVENT:
        return FindDisplay();
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        return Take(event.key);
      case SDL_KEYMAPCHANGED:
        return SetLabels(Labels());
      case SDL_TEXTINPUT:
        TextEntry::Unfinished->clear();
        return Write(event.text.text);
      case SDL_TEXTEDITING:
        TextEntry::Unfinished = event.edit.text;
        return;
      case SDL_TEXTEDITING_EXT:
        TextEntry::Unfinished = event.editExt.text;
        return SDL_free(event.editExt.text);
      case SDL_MOUSEMOTION:
        if (!hasFocus) return;  // the mouse moves over another window
        if (SDL_GetRelativeMouseMode()) {
          return MovePointerBy({static_cast<float>(event.motion.xrel), static_cast<float>(-event.motion.yrel)});
        }
        return PointAt(event.motion.x, event.motion.y);
      case SDL_MOUSEBUTTONDOWN:
        Aim(event.button);
        buttons.insert(event.button.button);
        return Switch(KeyOf(event.button), true);
      case SDL_MOUSEBUTTONUP:
        return LetGo(event.button);
      case SDL_MOUSEWHEEL:
        return Scroll(Vector2(event.wheel.preciseX, event.wheel.preciseY));
    }
  }

  void PointAt(int x, int y) const { MovePointer(static_cast<float>(x), static_cast<float>(shape.Height - 1 - y)); }
  /// Moves the pointer to a click. Before the first click into a window, SDL reports no movement.
  void Aim(const SDL_MouseButtonEvent& event) const {
    if (!SDL_GetRelativeMouseMode()) PointAt(event.x, event.y);
  }

  /// Handles a released mouse button. If a button was released while the window was hidden, SDL hides the next press.
  /// So a release without a press counts as both.
  void LetGo(const SDL_MouseButtonEvent& event) {
    if (buttons.erase(event.button) == 0 && hasFocus) {
      Aim(event);
      Switch(KeyOf(event), true);
    }
    Switch(KeyOf(event), false);
  }

  /// Keeps a key pressed for at least one frame, because some code only checks whether the key is held. Shift, Ctrl and
  /// Alt stay pressed for the whole frame in which another key was pressed.
  void Switch(KeyCode key, bool isDown) { Switch(key, key, isDown); }
  void Switch(KeyCode key, KeyCode letter, bool isDown) {
    if (isDown) {
      justPressed.push_back(key);
      std::erase(releasedAtOnce, key);  // the key is held again
      Press(key, letter);
      return;
    }
    const bool isAddition = key >= KeyCode::RightShift && key <= KeyCode::LeftAlt;
    const bool isNeeded = isAddition ? !justPressed.empty() : std::ranges::find(justPressed, key) != justPressed.end();
    isNeeded ? releasedAtOnce.push_back(key) : Release(key);
  }

  void Take(const SDL_KeyboardEvent& event) {
    const KeyCode key = PlaceOf(event.keysym.scancode), letter = LetterOf(event.keysym);
    if (key == KeyCode::None) return;
    if (letter == KeyCode::V && event.type == SDL_KEYDOWN && (event.keysym.mod & KMOD_CTRL)) TakeClipboard();
    if (event.repeat) return Repeat(key, letter);
    Switch(key, letter, event.type == SDL_KEYDOWN);
  }

  void Take(const SDL_WindowEvent& event) {
    switch (event.event) {
      case SDL_WINDOWEVENT_FOCUS_GAINED:
        hasFocus = true;
        return Focus(true);
      case SDL_WINDOWEVENT_FOCUS_LOST:
        hasFocus = false;
        releasedAtOnce.clear();
        buttons.clear();
        *Clipboard::Text = given = {};  // another program may change the clipboard now
        return Focus(false);
      case SDL_WINDOWEVENT_MINIMIZED:
        return minimizedChanged->Invoke(true);
      case SDL_WINDOWEVENT_DISPLAY_CHANGED:
        return FindDisplay();
      case SDL_WINDOWEVENT_MAXIMIZED:
      case SDL_WINDOWEVENT_RESTORED:
        ScreenData().IsMaximized = shape.IsMaximized = event.event == SDL_WINDOWEVENT_MAXIMIZED;
        return minimizedChanged->Invoke(false);
      case SDL_WINDOWEVENT_SIZE_CHANGED:
        if (shape.IsFull) return;  // in full screen the picture keeps its size and is enlarged
        SDL_GetWindowSize(window, &shape.Width, &shape.Height);
        return Resize(shape.Width, shape.Height);
    }
  }

  void FollowScreen() {
    const ScreenTable& screen = ScreenData();
    const Shape asked{screen.Width, screen.Height, Screen::FullScreen(), screen.IsMaximized, screen.Display};
    if (asked == shape) return;
    const Shape old = std::exchange(shape, asked);
    if (asked.Display != old.Display) {
      const int middle = SDL_WINDOWPOS_CENTERED_DISPLAY(static_cast<int>(asked.Display));
      SDL_SetWindowPosition(window, middle, middle);
    }
    if (asked.IsFull && !old.IsFull) FillWithoutManager();
    if (asked.IsFull != old.IsFull) SDL_SetWindowFullscreen(window, asked.IsFull ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (asked.IsFull) return;
    if (old.IsMaximized && !asked.IsMaximized) SDL_RestoreWindow(window);
    ResizeWithinDesktop();
    if (asked.IsMaximized) SDL_MaximizeWindow(window);
  }

  /// Enlarges the window to the whole display. A desktop without window frames may not do this for full screen.
  void FillWithoutManager() {
    int top = 0;
    SDL_GetWindowBordersSize(window, &top, nullptr, nullptr, nullptr);
    SDL_Rect whole{0, 0, 0, 0};
    if (top > 0 || SDL_GetDisplayBounds(static_cast<int>(shape.Display), &whole) != 0) return;
    SDL_SetWindowPosition(window, whole.x, whole.y);
    SDL_SetWindowSize(window, whole.w, whole.h);
  }

  /// Keeps the window inside the desktop. No event tells when the desktop gets smaller or adds a frame to the window.
  void FollowDesktop() {
    constexpr Uint64 pause = 1000;  // milliseconds
    if (shape.IsFull || SDL_GetTicks64() < nextLook) return;
    nextLook = SDL_GetTicks64() + pause;
    SDL_Rect now{0, 0, 0, 0};
    if (SDL_GetDisplayUsableBounds(static_cast<int>(shape.Display), &now) != 0) return;
    int top = 0, left = 0, bottom = 0, right = 0;
    SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    const bool isTooLarge = shape.Width > now.w - left - right || shape.Height > now.h - top - bottom;
    const bool needsRoom = now.w < desktop.w || now.h < desktop.h || isTooLarge;
    desktop = now;
    if (std::exchange(displayOfDesktop, shape.Display) == shape.Display && needsRoom && !shape.IsMaximized)
      ResizeWithinDesktop();
  }

  /// Resizes the window as far as the desktop allows. The game gets an event if the size differs from the requested
  /// one.
  void ResizeWithinDesktop() {
    SDL_Rect room{0, 0, shape.Width, shape.Height};
    SDL_GetDisplayUsableBounds(static_cast<int>(shape.Display), &room);
    int top = 0, left = 0, bottom = 0, right = 0;
    SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    const Shape asked = shape;
    int x = 0, y = 0, width = 0, height = 0;
    SDL_GetWindowPosition(window, &x, &y);
    SDL_GetWindowSize(window, &width, &height);
    shape.Width = std::min(std::max(asked.Width, SmallestWidth), room.w - left - right);
    shape.Height = std::min(std::max(asked.Height, SmallestHeight), room.h - top - bottom);
    SDL_SetWindowSize(window, shape.Width, shape.Height);
    x += (width - shape.Width) / 2;  // the window grows in all directions
    y += (height - shape.Height) / 2;
    SDL_SetWindowPosition(window, std::clamp(x, room.x + left, room.x + room.w - right - shape.Width),
                          std::clamp(y, room.y + top, room.y + room.h - bottom - shape.Height));
    if (shape != asked) Resize(shape.Width, shape.Height);
  }

  void ShowSign() {
    SDL_SetWindowTitle(window, sign->Title.c_str());
    const int width = static_cast<int>(std::sqrt(sign->Icon.size()));
    if (width == 0) return;
    std::vector<Color32> pixels = sign->Icon;
    Window::Prepare(width, pixels);
    SDL_Surface* icon = Surface(width, pixels);
    SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
  }

  /// Creates a surface from prepared pixels, without copying them.
  static SDL_Surface* Surface(int width, std::vector<Color32>& pixels) {
    return SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, static_cast<int>(std::ssize(pixels)) / width, 32,
                                              width * static_cast<int>(sizeof(Color32)), SDL_PIXELFORMAT_BGRA32);
  }

  void FollowCursor() {
    SDL_RenderSetLogicalSize(renderer, shape.Width, shape.Height);  // mouse positions use the same scale
    const bool isLocked = hasFocus && *Cursor::LockState == CursorLockMode::Locked;
    if (isLocked != static_cast<bool>(SDL_GetRelativeMouseMode())) {
      SDL_SetRelativeMouseMode(static_cast<SDL_bool>(isLocked));
      if (!isLocked && hasFocus) ReturnPointer();
    }
    SDL_SetWindowMouseGrab(window, static_cast<SDL_bool>(hasFocus && *Cursor::LockState == CursorLockMode::Confined));
    SDL_ShowCursor(*Cursor::Visible ? SDL_ENABLE : SDL_DISABLE);
  }

  void FollowWriting() {
    if (TextEntry::IsOpen() != static_cast<bool>(SDL_IsTextInputActive())) {
      TextEntry::Unfinished->clear();
      TextEntry::IsOpen() ? SDL_StartTextInput() : SDL_StopTextInput();
    }
    if (!TextEntry::IsOpen()) return;
    int x = 0, y = 0;
    SDL_RenderLogicalToWindow(renderer, TextEntry::Caret->X, static_cast<float>(shape.Height) - TextEntry::Caret->Y, &x,
                              &y);
    const SDL_Rect place{x, y, 1, 1};
    if (std::exchange(caret, {x, y}) != std::pair(x, y)) SDL_SetTextInputRect(&place);
  }

  // Reads the clipboard only when the player pastes, because another program may need time to answer.
  void TakeClipboard() {
    char* text = SDL_GetClipboardText();
    if (text && *text) Clipboard::Text = given = text;
    SDL_free(text);
  }
  void FollowClipboard() {
    if (*Clipboard::Text != given) SDL_SetClipboardText((given = *Clipboard::Text).c_str());
  }

  /// Moves the pointer back to the place where it was locked. Otherwise the game would see a jump.
  void ReturnPointer() const {
    const Vector3 place = Input::MousePosition();
    int x = 0, y = 0;
    SDL_RenderLogicalToWindow(renderer, place.X, static_cast<float>(shape.Height - 1) - place.Y, &x, &y);
    SDL_WarpMouseInWindow(window, x, y);
  }

  SDL_Window* window = nullptr;
  SDL_Renderer* renderer = nullptr;
  SDL_Texture* texture = nullptr;
  SDL_Cursor* pointer = nullptr;                     // null: the desktop's cursor
  std::vector<KeyCode> justPressed, releasedAtOnce;  // since the last frame
  std::set<Uint8> buttons;                           // mouse buttons that are held
  Shape shape;                                       // state that the game and the desktop have agreed on
  SDL_Rect desktop{0, 0, 0, 0};                      // area without bars at the last check
  std::size_t displayOfDesktop = 0;
  Uint64 nextLook = 0;
  bool hasFocus = true;
  std::string given;          // last text that was sent to the desktop's clipboard or read from it
  std::pair<int, int> caret;  // last position that the desktop was told
};

}  // namespace

void Window::Prepare(int width, std::span<Color32> pixels) {
  for (Color32& pixel : pixels) std::swap(pixel.R, pixel.B);
  for (auto lower = pixels.begin(), upper = pixels.end() - width; lower < upper; lower += width, upper -= width) {
    std::swap_ranges(lower, lower + width, upper);
  }
}

EngineEvent<bool>& Window::MinimizedChanged() { return minimizedChanged; }

void Window::SetTitle(std::string_view title) {
  sign->Title = title;
  sign->IsNew = true;
}

void Window::SetIcon(std::span<const Color32> pixels) {
  sign->Icon.assign(pixels.begin(), pixels.end());
  sign->IsNew = true;
}

void Window::ComeToFront() { sign->IsCalled = true; }

std::unique_ptr<Window> Window::Open() {
  // Without this hint, SDL could choose a driver that shows no window. The driver for Wayland prints an error if there
  // is no session.
  SDL_SetHint(SDL_HINT_VIDEODRIVER, std::getenv("XDG_RUNTIME_DIR") ? "x11,wayland" : "x11");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    const char* display = std::getenv("DISPLAY");
    if (display && *display)
      Debug::LogWarning(FormatText("Cannot open a window: display {0} does not exist or refuses access", display));
    return nullptr;
  }
  auto window = std::make_unique<DesktopWindow>();
  if (window->IsOpen()) return window;
  Debug::LogWarning(std::string("Cannot open a window: ") + SDL_GetError());
  return nullptr;
}

}  // namespace platform
