/*
 * Effects that imitate light and lenses: light shafts, vignette with color fringes, barrel
 * distortion and a texture overlay. Each Render fills its materials with values, draws any
 * intermediate pictures into temporary textures, and finishes with a blit to the destination. The
 * light shafts isolate the bright sky, clean its border, blur it along the rays and add it to the
 * source. The vignette step is optional, and the aberration pass then reads either its result or
 * the untouched source.
 */
#include "render/postfx/standalone/lens_looks.h"

namespace game {

using Format = RenderTextureFormat;

static const bool hasShaders = DefineFxShaders({{"LightShafts", 5},
                                                {"Clear"},
                                                {"LensVignette"},
                                                {"Aberration", 3},
                                                {"Barrel"},
                                                {"Overlay", 5},
                                                {"Sepia"},
                                                {"Swirl"},
                                                {"Whirl"}});

void LightShaftsFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Without a light the point is the middle of the screen with a Z of 0, which counts as in front
  // of the camera further down.
  const Vector3 light =
      LightTransform ? OwnCamera()->WorldToViewportPoint(LightTransform->Position()) : Vector3(0.5f, 0.5f);
  ShaftsMaterial->SetVector(BlurOffsetsId, {BlurRadius, BlurRadius});
  ShaftsMaterial->SetVector("_Light", {light, MaxRadius});
  ShaftsMaterial->SetColor("_Threshold", Threshold);
  TemporaryTexture shafts = BrightSky(source);
  DrawEdgeQuads(shafts, ClearMaterial);  // or the blur drags the border inwards
  BlurRadially(shafts);
  // A negative Z means that the light is behind the camera, where the clear color leaves nothing
  // to add.
  ShaftsMaterial->SetColor("_LightColor", light.Z >= 0 ? LightColor * ShaftIntensity : Color::Clear);
  ShaftsMaterial->SetTexture("_Shafts", shafts);
  Graphics::Blit(source, destination, ShaftsMaterial, BlendMode != 0 ? 4 : 0);
}

TemporaryTexture LightShaftsFx::BrightSky(const Ref<RenderTexture>& source) {
  // Divides the size by 4 for resolution 0, by 2 for 1 and by 1 for 2; other values also give a
  // quarter.
  const FxSize size = FxSize::Of(source) / (Resolution == 1 ? 2 : Resolution == 2 ? 1 : 4);
  if (UseDepthTexture) return TemporaryTexture::Drawn(source, size, Format::Default, ShaftsMaterial, 2);
  const TemporaryTexture sky(FxSize::Of(source), OwnCamera()->AllowHdr ? Format::DefaultHDR : Format::Default);
  RenderTexture::SetActive(sky);
  Graphics::ClearWithSkybox(OwnCamera());
  ShaftsMaterial->SetTexture("_Sky", sky);
  return TemporaryTexture::Drawn(source, size, Format::Default, ShaftsMaterial, 3);
}

void LightShaftsFx::BlurRadially(TemporaryTexture& shafts) {
  // Writes the limit back to the field, so at least two and at most eight blur steps follow.
  RadialBlurIterations = std::clamp(RadialBlurIterations, 1, 4);
  for (int step = 0; step < 2 * RadialBlurIterations; ++step) {
    // The factors run 1, 6, 12, 18. With a BlurRadius of 2.5 the first offset is about 0.003 and
    // the second about 0.02.
    const float offset = BlurRadius * (step == 0 ? 1 : 6 * step) / 768;
    BlurAlong({offset, offset}, shafts, ShaftsMaterial, 1);
  }
}

void LensVignetteFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Stays empty when both values are 0, which saves a full-size draw and makes the source the
  // input below.
  TemporaryTexture darkened;
  if (std::abs(Blur) > 0 || std::abs(Intensity) > 0) darkened = WithVignette(source);
  AberrationMaterial->SetFloat("_ChromaticAberration", ChromaticAberration);
  AberrationMaterial->SetFloat("_AxialAberration", AxialAberration);
  AberrationMaterial->SetVector("_BlurDistance", {-BlurDistance, BlurDistance});
  // The lower bound prevents a division by zero when LuminanceDependency is 0.
  AberrationMaterial->SetFloat("_Luminance", 1 / std::max(Mathf::Epsilon, LuminanceDependency));
  const Ref<RenderTexture>& input = darkened ? darkened : source;
  input->WrapMode = WrapMode::Clamp;
  Graphics::Blit(input, destination, AberrationMaterial, AberrationMode == 1 ? 2 : 1);
}

TemporaryTexture LensVignetteFx::WithVignette(const Ref<RenderTexture>& source) {
  const FxSize size = FxSize::Of(source);
  TemporaryTexture blurred;
  if (std::abs(Blur) > 0) {
    blurred = TemporaryTexture::Drawn(source, size / 2, source->Format(), AberrationMaterial, 0);
    // The aspect comes from the full picture, and each round blurs the result of the one before.
    for (int round = 0; round < 2; ++round) BlurBothWays(BlurSpread, size.Aspect(), blurred, BlurMaterial);
  }
  VignetteMaterial->SetFloat("_Intensity", Intensity);
  VignetteMaterial->SetFloat("_Blur", Blur);
  VignetteMaterial->SetTexture("_Blurred", blurred);
  return TemporaryTexture::Drawn(source, size, source->Format(), VignetteMaterial, 0);
}

void BarrelLensFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // The aspect factor applies to X only, so a wide picture bends more sideways for equal
  // strengths.
  const Vector2 bend = Vector2(StrengthX * FxSize::Of(source).Aspect(), StrengthY) * (80 * BlurBasePixel);
  Material->SetVector("_Intensity", {bend.X, bend.Y, bend.X, bend.Y});
  Graphics::Blit(source, destination, Material);
}

void OverlayFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // These are the axes (1, 0) and (0, 1), which leave the overlay unturned.
  Material->SetVector("_UvTransform", {1, 0, 0, 1});
  Material->SetFloat("_Intensity", Intensity);
  Material->SetTexture("_Overlay", OverlayTexture);
  Graphics::Blit(source, destination, Material, BlendPass);
}

}  // namespace game
