/*
 * Blurs a copy of the picture at a quarter of its size, first vertically and then horizontally,
 * and gives it to the composite material, which compares it with the full-size source under the
 * set intensity and threshold.
 */
#include "render/postfx/standalone/unsharp_contrast.h"

namespace game {

using Format = RenderTextureFormat;

static const bool hasShader = DefineFxShaders({{"Contrast"}});

void UnsharpContrastFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  const FxSize size = FxSize::Of(source);
  auto blurred = TemporaryTexture::Drawn(source, size / 2, Format::Default);
  blurred = TemporaryTexture::Drawn(blurred, size / 4, Format::Default);
  BlurAlong({0, BlurSpread / blurred->Height()}, blurred, blur);
  BlurAlong({BlurSpread / blurred->Width(), 0}, blurred, blur);
  composite->SetTexture("_Blurred", blurred);
  composite->SetFloat("_Intensity", Intensity);
  composite->SetFloat("_Threshold", Threshold);
  Graphics::Blit(source, destination, composite);
}

}  // namespace game
