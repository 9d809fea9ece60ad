/*
 * Renders a camera into an enlarged texture, reads the pixels back, encodes them as PNG and writes
 * the file. Each method builds on the next one down, from saving and opening to rendering.
 */
#include "devtools/studio/studio_screenshot.h"

#include "platform/machine/application.h"
#include "platform/machine/files.h"

namespace game {

void StudioScreenshot::SaveScreenshot(Camera& camera, const std::filesystem::path& file, int scale) {
  File::WriteAllBytes(file, CapturePng(camera, scale));
  Debug::Log("Saved the screenshot " + file.string());
}

void StudioScreenshot::SaveScreenshotAndOpen(Camera& camera, const std::filesystem::path& file, int scale) {
  // If saving throws, nothing is opened.
  SaveScreenshot(camera, file, scale);
  Application::OpenOwnFile(file);
}

std::vector<std::uint8_t> StudioScreenshot::CapturePng(Camera& camera, int scale) {
  const Ref<RenderTexture> rendered = RenderToTexture(camera, static_cast<float>(scale));
  const Ref<Texture2D> picture = New<Texture2D>(rendered->Width(), rendered->Height(), TextureFormat::ARGB32, false);
  // Also runs if reading or encoding throws. The texture is deactivated before it is destroyed.
  ScopeExit release([&] {
    RenderTexture::SetActive(nullptr);
    Object::DestroyImmediate(rendered);
    Object::DestroyImmediate(picture);
  });
  // ReadPixels reads the active render texture, and RenderToTexture has reset that to null.
  RenderTexture::SetActive(rendered);
  picture->ReadPixels({0, 0, static_cast<float>(picture->Width()), static_cast<float>(picture->Height())}, 0, 0);
  return picture->EncodeToPng();
}

Ref<RenderTexture> StudioScreenshot::RenderToTexture(Camera& camera, float scale) {
  const auto scaled = [=](int pixels) { return TruncToInt32(static_cast<float>(pixels) * scale); };
  Ref<RenderTexture> target = New<RenderTexture>(scaled(camera.PixelWidth()), scaled(camera.PixelHeight()), 24);
  // Without this, the camera would go on drawing into the texture instead of on the screen, even
  // after a failed render.
  ScopeExit backToScreen([&] {
    camera.TargetTexture = nullptr;
    RenderTexture::SetActive(nullptr);
  });
  camera.TargetTexture = target;
  camera.Render();
  return target;
}

}  // namespace game
