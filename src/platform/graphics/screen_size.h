/*
 * Supplies a constant size of 1920 by 1080 pixels.
 */
#pragma once

namespace platform {

struct ScreenSize {
  int Width = 1920, Height = 1080;
};
inline ScreenSize GetScreenSize() { return {}; }

}  // namespace platform
