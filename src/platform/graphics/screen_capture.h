#pragma once

#include <filesystem>

namespace platform {

struct ScreenCapture {
  // Writes a PNG; `factor` multiplies the screen's size.
  static void CaptureScreenshot(const std::filesystem::path& file, int factor = 1);
};

}  // namespace platform
