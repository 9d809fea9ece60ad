/*
 * Draws the picture in up to two steps. The first darkens it and mixes in a blurred copy, and the
 * second adds the colour fringes and writes the destination. The first step is left out when both
 * Blur and Intensity are 0, and the second then reads the source itself.
 */
#include "extras/render/postfx/standalone/lens_vignette.h"

namespace game {

static const bool hasShaders = DefineFxShaders({{"LensVignette"}, {"Aberration", 3}});

void LensVignetteFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  TemporaryTexture darkened;
  if (std::abs(Blur) > 0 || std::abs(Intensity) > 0) darkened = WithVignette(source);
  AberrationMaterial->SetFloat("_ChromaticAberration", ChromaticAberration);
  AberrationMaterial->SetFloat("_AxialAberration", AxialAberration);
  AberrationMaterial->SetVector("_BlurDistance", {-BlurDistance, BlurDistance});
  // The shader gets the reciprocal: 0.25 becomes 4. The lower bound prevents a division by 0.
  AberrationMaterial->SetFloat("_Luminance", 1 / std::max(Mathf::Epsilon, LuminanceDependency));
  const Ref<RenderTexture>& input = darkened ? darkened : source;
  input->WrapMode = WrapMode::Clamp;
  // Pass 0 is not for this step: WithVignette uses it to shrink the picture.
  Graphics::Blit(input, destination, AberrationMaterial, AberrationMode == 1 ? 2 : 1);
}

TemporaryTexture LensVignetteFx::WithVignette(const Ref<RenderTexture>& source) {
  const FxSize size = FxSize::Of(source);
  TemporaryTexture blurred;
  if (std::abs(Blur) > 0) {
    // Blurring at half the width and height leaves a quarter of the pixels to process.
    blurred = TemporaryTexture::Drawn(source, size / 2, source->Format(), AberrationMaterial, 0);
    for (int round = 0; round < 2; ++round) BlurBothWays(BlurSpread, size.Aspect(), blurred, BlurMaterial);
  }
  VignetteMaterial->SetFloat("_Intensity", Intensity);
  VignetteMaterial->SetFloat("_Blur", Blur);
  VignetteMaterial->SetTexture("_Blurred", blurred);
  return TemporaryTexture::Drawn(source, size, source->Format(), VignetteMaterial, 0);
}

}  // namespace game
