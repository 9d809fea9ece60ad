/*
 * Draws the screen at a multiple of its size and writes it as a PNG, which needs ShownPixels to be
 * set; factors below 1 count as 1.
 */
#include "platform/graphics/screen_capture.h"

#include <algorithm>

#include "platform/graphics/image_file.h"
#include "platform/graphics/render_texture.h"
#include "platform/machine/files.h"
#include "platform/machine/screen.h"

namespace platform {

void ScreenCapture::CaptureScreenshot(const std::filesystem::path& file, int factor) {
  int width = Screen::Width() * std::max(factor, 1), height = Screen::Height() * std::max(factor, 1);
  File::WriteAllBytes(file, WritePng({width, height, true, RenderTexture::ShownPixels({}, width, height)}));
}

}  // namespace platform
