#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "platform/core/color.h"
#include "platform/core/engine_event.h"
#include "platform/core/vector.h"

namespace platform {

/// Represents the game's window on the desktop. Forwards the player's input to the game, and follows `Screen` and
/// `Cursor`.
class Window {
 public:
  static std::unique_ptr<Window> Open();  // null if there is no desktop
  Window() = default;
  Window(const Window&) = delete;
  virtual ~Window() = default;

  virtual void TakeEvents() = 0;  // call before each frame: the events become the input of the frame
  virtual void FollowGame() = 0;
  virtual bool IsSeen() const = 0;                                                // not minimised and not hidden
  virtual void Show(int width, int height, std::span<const Color32> pixels) = 0;  // the pixels must come from `Prepare`
  /// Sets the mouse cursor. `hotspot` is the point that clicks, measured from the upper left corner. Without pixels,
  /// the desktop's cursor is shown.
  virtual void SetPointer(int width, std::vector<Color32> pixels, Vector2 hotspot) = 0;

  static EngineEvent<bool>& MinimizedChanged();

  // Title and icon of the window. The icon is a square whose first row of pixels is the lowest.
  static void SetTitle(std::string_view title);
  static void SetIcon(std::span<const Color32> pixels);
  static void ComeToFront();

  /// Converts pixels to the order of the desktop: upper row first, and blue first. Slow, but works without a window.
  static void Prepare(int width, std::span<Color32> pixels);
};

}  // namespace platform
