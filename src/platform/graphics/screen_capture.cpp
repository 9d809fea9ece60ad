#include "platform/graphics/screen_capture.h"

#include <algorithm>
#include <fstream>

#include "platform/graphics/image_file.h"
#include "platform/graphics/render_texture.h"
#include "platform/graphics/screen_size.h"

namespace platform {

void ScreenCapture::CaptureScreenshot(const std::filesystem::path& file, int factor) {
  int width = GetScreenSize().Width * std::max(factor, 1), height = GetScreenSize().Height * std::max(factor, 1);
  std::vector<Color32> pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height),
                              Color32(RenderTexture::ScreenContent));
  auto png = WritePng({width, height, true, std::move(pixels)});
  std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), std::ssize(png));
}

}  // namespace platform
