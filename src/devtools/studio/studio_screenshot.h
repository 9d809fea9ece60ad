#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/render_texture.h"

namespace game {

/// Takes pictures with a camera. `scale` makes them larger than the screen.
struct StudioScreenshot {
  static void SaveScreenshot(Camera& camera, const std::filesystem::path& file, int scale);
  static void SaveScreenshotAndOpen(Camera& camera, const std::filesystem::path& file, int scale);
  static std::vector<std::uint8_t> CapturePng(Camera& camera, int scale);
  static Ref<RenderTexture> RenderToTexture(Camera& camera, float scale);  // the caller owns the texture
};

}  // namespace game
