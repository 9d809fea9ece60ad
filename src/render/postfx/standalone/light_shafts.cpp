/*
 * Draws light shafts in three stages: BrightSky extracts the sky at a reduced size, BlurRadially
 * smears it, and the last blit merges it with the source. The stages share ShaftsMaterial, so the
 * light position and threshold must be set before BrightSky draws with it.
 */
#include "render/postfx/standalone/light_shafts.h"

namespace game {

using Format = RenderTextureFormat;

static const bool hasShaders = DefineFxShaders({{"LightShafts", 5}, {"Clear"}});

void LightShaftsFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  const Vector3 light =
      LightTransform ? OwnCamera()->WorldToViewportPoint(LightTransform->Position()) : Vector3(0.5f, 0.5f);
  ShaftsMaterial->SetVector(BlurOffsetsId, {BlurRadius, BlurRadius});
  ShaftsMaterial->SetVector("_Light", {light, MaxRadius});
  ShaftsMaterial->SetColor("_Threshold", Threshold);
  TemporaryTexture shafts = BrightSky(source);
  DrawEdgeQuads(shafts, ClearMaterial);  // otherwise the blur would spread the border inwards
  BlurRadially(shafts);
  ShaftsMaterial->SetColor("_LightColor", light.Z >= 0 ? LightColor * ShaftIntensity : Color::Clear);
  ShaftsMaterial->SetTexture("_Shafts", shafts);
  Graphics::Blit(source, destination, ShaftsMaterial, BlendMode != 0 ? 4 : 0);
}

TemporaryTexture LightShaftsFx::BrightSky(const Ref<RenderTexture>& source) {
  const FxSize size = FxSize::Of(source) / (Resolution == 1 ? 2 : Resolution == 2 ? 1 : 4);
  if (UseDepthTexture) return TemporaryTexture::Drawn(source, size, Format::Default, ShaftsMaterial, 2);
  // The sky is drawn at full size, in HDR if the camera allows it, and only the comparison in pass
  // 3 is reduced.
  const TemporaryTexture sky(FxSize::Of(source), OwnCamera()->AllowHdr ? Format::DefaultHDR : Format::Default);
  RenderTexture::SetActive(sky);
  Graphics::ClearWithSkybox(OwnCamera());
  ShaftsMaterial->SetTexture("_Sky", sky);
  return TemporaryTexture::Drawn(source, size, Format::Default, ShaftsMaterial, 3);
}

void LightShaftsFx::BlurRadially(TemporaryTexture& shafts) {
  RadialBlurIterations = std::clamp(RadialBlurIterations, 1, 4);
  for (int step = 0; step < 2 * RadialBlurIterations; ++step) {
    const float offset = BlurRadius * (step == 0 ? 1 : 6 * step) / 768;
    // Each step replaces the picture in shafts by its blurred version, so the growing offsets
    // build on one another.
    BlurAlong({offset, offset}, shafts, ShaftsMaterial, 1);
  }
}

}  // namespace game
