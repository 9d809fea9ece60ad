#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/fields.h"
#include "platform/core/operation.h"
#include "platform/core/per_run.h"
#include "platform/core/vector.h"

namespace platform {

enum class FullScreenMode { ExclusiveFullScreen, FullScreenWindow, MaximizedWindow, Windowed };
NAMES(FullScreenMode, ExclusiveFullScreen, FullScreenWindow, MaximizedWindow, Windowed)

struct Resolution {
  int Width = 0, Height = 0;
  std::uint32_t RefreshNumerator = 60, RefreshDenominator = 1;

  std::string ToText() const;  // "1920 x 1080 @ 60Hz"
  bool operator==(const Resolution&) const = default;
};

struct DisplayInfo {
  std::string Name;
  int Width = 0, Height = 0;
  int RefreshRate = 60;  // in Hz
  bool operator==(const DisplayInfo&) const = default;
};

/// Controls the window and its display. Changes take effect at once. Only a move to another display takes a frame.
struct Screen {
  static int Width();
  static int Height();
  static bool FullScreen();
  static void SetFullScreen(bool value);
  static bool IsMaximized();
  static void SetMaximized(bool value);
  static std::vector<Resolution> Resolutions();
  static Resolution CurrentResolution();  // of the display; in full screen, of the picture
  static float Dpi();
  static float Scale();                   // scale that the user has chosen for all programs
  static inline PerRun<bool> KeepsAwake;  // in a battle: keeps the display on and the frame rate high
  static void SetResolution(int width, int height, FullScreenMode mode, int refreshRate = 0);
  static void SetResolution(int width, int height, bool fullScreen, int refreshRate = 0);

  static DisplayInfo MainWindowDisplayInfo();
  static std::vector<DisplayInfo> GetDisplayLayout();
  static std::shared_ptr<AsyncOperation> MoveMainWindowTo(const DisplayInfo& display, Vector2 position);
};

/// Gives the size of the display that shows the window.
struct Display {
  static int SystemWidth();
  static int SystemHeight();
};

}  // namespace platform
