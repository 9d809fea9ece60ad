/*
 * Draws a fresh grain pattern each time Prepare runs and binds it to the composite material with a
 * random offset, so neither pattern nor position stays fixed. The texture itself is kept between
 * frames and replaced only when it is missing or its contents are lost.
 */
#include "render/postfx/stack/grain.h"

namespace game {
namespace {

const bool hasShader = DefineFxShaders({{"Grain", 2}});

namespace Ids {
const PropertyId Settings = "_GrainSettings", Tiling = "_GrainTiling", Grain = "_Grain", Phase = "_Phase";
}

}  // namespace

bool GrainFx::Active() const {
  return PostFxEffect::Active() && Settings().Intensity > 0 && FxGraphicsUtil::Supports(RenderTextureFormat::ARGBHalf);
}

void GrainFx::Prepare(Material& material) {
  material.EnableKeyword("GRAIN");
  const Vector2 offset{Random::Value(), Random::Value()};
  DrawGrain();
  // At 1920 x 1080 with Size 1 the pattern repeats 10 times across and 5.625 times down, one grain
  // pixel per screen pixel. Size 2 halves the repeats and so doubles the grains.
  const Vector2 tiling = Context().Size().AsVector() / FxSize::Of(grainTexture).AsVector() / Settings().Size;
  material.SetTexture(Ids::Grain, grainTexture);
  material.SetVector(Ids::Settings, {Settings().LuminanceContribution, Settings().Intensity * 20});
  material.SetVector(Ids::Tiling, {tiling.X, tiling.Y, offset.X, offset.Y});
}

void GrainFx::DrawGrain() {
  if (!grainTexture || !grainTexture->IsCreated()) {
    FxGraphicsUtil::DestroyIfPresent(grainTexture);
    grainTexture = New<RenderTexture>(192, 192, 0, RenderTextureFormat::ARGBHalf);
    grainTexture->SetName("Grain");
    grainTexture->AnisoLevel = 0;
    grainTexture->Create();
  }
  Ref<Material> generator = Context().MaterialOf("Grain");
  // The phase advances by 1 every 20 seconds of real time, even while game time is paused.
  generator->SetFloat(Ids::Phase, Time::RealtimeSinceStartup() / 20);
  Graphics::Blit({}, grainTexture, generator, Settings().Colored ? 1 : 0);
}

}  // namespace game
