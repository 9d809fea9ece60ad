#pragma once

#include <filesystem>

namespace platform {

struct ScreenCapture {
  static void CaptureScreenshot(const std::filesystem::path& file, int factor = 1);  // a PNG of the screen's size
};

}  // namespace platform
