#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "platform/core/color.h"
#include "platform/core/engine_event.h"
#include "platform/core/vector.h"

namespace platform {

/// The game's window on the desktop. What a person does there is input, and it stands as `Screen` and `Cursor` say.
class Window {
 public:
  static std::unique_ptr<Window> Open();  // none where there is no desktop
  Window() = default;
  Window(const Window&) = delete;
  virtual ~Window() = default;

  virtual void TakeEvents() = 0;  // before the frame in which they count
  virtual void FollowGame() = 0;
  virtual bool IsSeen() const = 0;                                                // neither minimised nor hidden
  virtual void Show(int width, int height, std::span<const Color32> pixels) = 0;  // prepared ones
  /// The mouse pointer, which points with the hotspot, counted from its upper left corner. Without pixels: the
  /// desktop's.
  virtual void SetPointer(int width, std::vector<Color32> pixels, Vector2 hotspot) = 0;

  static EngineEvent<bool>& MinimizedChanged();

  // What the desktop shows beside the picture. The icon is a square, its pixels begin below.
  static void SetTitle(std::string_view title);
  static void SetIcon(std::span<const Color32> pixels);
  static void ComeToFront();

  /// Gives pixels the order of the desktop: from above, with blue first. Takes a while, and needs no window.
  static void Prepare(int width, std::span<Color32> pixels);
};

}  // namespace platform
