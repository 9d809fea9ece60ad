#include "platform/graphics/screen_capture.h"

#include <algorithm>

#include "platform/graphics/image_file.h"
#include "platform/graphics/render_texture.h"
#include "platform/machine/files.h"
#include "platform/machine/screen.h"

namespace platform {

void ScreenCapture::CaptureScreenshot(const std::filesystem::path& file, int factor) {
  int width = Screen::Width() * std::max(factor, 1), height = Screen::Height() * std::max(factor, 1);
  std::vector<Color32> pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height),
                              Color32(RenderTexture::ScreenContent));
  File::WriteAllBytes(file, WritePng({width, height, true, std::move(pixels)}));
}

}  // namespace platform
