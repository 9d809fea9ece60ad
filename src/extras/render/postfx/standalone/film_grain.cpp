/*
 * Adds grain to the picture in two independent ways. The tile effect covers the screen with
 * squares that show random spots of a noise texture, drawn either straight over the picture or
 * into a smaller texture that is then stretched over it. The old film effect does one blit with
 * random offsets, renewing the grain every frame but keeping the scratches until a timer runs out.
 * Both copy the picture unchanged if a texture they need is not set.
 */
#include "extras/render/postfx/standalone/film_grain.h"

namespace game {

static const bool hasShaders =
    DefineFxShaders({{"GrainTiles", 3}, {"GrainTilesCompute", 5}, {"OldFilmRgb"}, {"OldFilmYuv"}});

static Vector2 RandomPoint() { return {Random::Value(), Random::Value()}; }

bool GrainTileFx::PrepareResources() {
  ProbeSupport();
  MakeMaterials({{NoiseShader, noise}});
  // Render tests the same two conditions before it uses computeNoise, so both places have to
  // change together.
  if (ComputeGrain && ComputeSupported) MakeMaterials({{ComputeNoiseShader, computeNoise}});
  return ReportSupport();
}

void GrainTileFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  if (!NoiseTexture) {
    Graphics::Blit(source, destination);
    return Debug::LogWarning("The film grain has no noise texture", GetTransform());
  }
  // Staying below 1 keeps the smaller texture in AddGrain from shrinking to nothing: at 0.99, a
  // width of 1920 still leaves 19 pixels.
  Softness = Mathf::Clamp(Softness, 0, 0.99f);
  if (ComputeGrain && ComputeSupported) {
    computeNoise->SetFloat("_Frame", static_cast<float>(Time::FrameCount()));
    // The numbers are the sharp, soft and add-soft passes. Monochrome has its own first two and
    // shares pass 4.
    return AddGrain(source, destination, computeNoise, Monochrome ? Passes{1, 3, 4} : Passes{0, 2, 4});
  }
  NoiseTexture->WrapMode = WrapMode::Repeat;
  NoiseTexture->FilterMode = NoiseFilterMode;
  noise->SetVector("_Tiling", Monochrome ? Vector3::One * MonochromeTiling : Tiling);
  AddGrain(source, destination, noise, {0, 2, 1});
}

void GrainTileFx::AddGrain(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination,
                           const Ref<Material>& material, Passes passes) const {
  material->SetTexture("_Noise", NoiseTexture);
  material->SetVector("_Channels", Monochrome ? Vector3::One : ChannelIntensities);
  // The last two numbers scale the distances to white and to black to 1. A MidGrey of 0.2 gives
  // 1.25 and -5: (1 - 0.2) * 1.25 = 1 and (0 - 0.2) * -5 = 1. MidGrey must lie strictly between 0
  // and 1, or a division by zero results.
  material->SetVector("_MidGrey", {MidGrey, 1 / (1 - MidGrey), -1 / MidGrey});
  material->SetVector("_Intensity", Vector3(GeneralIntensity, BlackIntensity, WhiteIntensity) * IntensityMultiplier);
  if (!(Softness > Mathf::Epsilon)) return DrawTiles(source, destination, material, passes.Sharp);

  // A Softness of 0.5 turns 1920x1080 into 960x540; stretching the result back makes the grain
  // soft.
  const Vector2 size = FxSize::Of(source).AsVector() * (1 - Softness);
  const TemporaryTexture soft(FxSize{TruncToInt32(size.X), TruncToInt32(size.Y)});
  DrawTiles(source, soft, material, passes.Soft);
  // Has to wait until DrawTiles has read the real noise from the same slot. The next frame puts
  // the noise texture back.
  material->SetTexture("_Noise", soft);
  Graphics::Blit(source, destination, material, passes.AddSoft);
}

void GrainTileFx::DrawTiles(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination,
                            const Ref<Material>& material, int pass) const {
  // A tile's width as a share of the screen: 64 of 1920 pixels is 1/30. Multiplying by the aspect
  // ratio below makes it square in pixels. The width of the noise texture serves both axes, so the
  // texture should be square.
  const float texels = static_cast<float>(NoiseTexture->Width()), width = 1 / (source->Width() / TileSize);
  const Vector2 tile(width, width * FxSize::Of(source).Aspect());
  DrawnShape grid;
  for (float x = 0; x < 1; x += tile.X) {
    for (float y = 0; y < 1; y += tile.Y) {
      // Rounding down makes each tile start at a whole texel. With 64 texels, a choice of (10.7,
      // 3.2) becomes (10, 3), and the tile's corners run from 10/64 to 11/64 across.
      const Vector2 chosen = RandomPoint() * texels, texel(std::floor(chosen.X), std::floor(chosen.Y));
      for (Vector2 corner : {Vector2(0, 0), Vector2(1, 0), Vector2(1, 1), Vector2(0, 1)}) {
        grid.Vertices.push_back({Vector3(Vector2(x, y) + corner * tile, 0.1f), (texel + corner) / texels, corner});
      }
    }
  }
  // The shape is drawn to whichever target is active, so this must come before DrawShape.
  RenderTexture::SetActive(destination);
  material->SetMainTexture(source);
  Graphics::DrawShape(material, pass, grid);
}

void GrainScratchFx::Start() {
  if (!RgbShader || !YuvShader) Debug::Log("A shader is missing in " + ToText());
  // The RGB shader has to work, as it is the fallback. The YUV shader must be set but may be
  // unsupported.
  if (!IsUsable(RgbShader) || !YuvShader) return SetEnabled(false);
  fallsBackToRgb = !YuvShader->IsSupported;
}

void GrainScratchFx::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Comes first because the limits keep GrainSize and ScratchRate, both used as divisors below,
  // away from zero.
  Sanitize();
  if (!GrainTexture || !ScratchTexture) return Graphics::Blit(source, destination);
  MoveScratches();
  const Vector2 screen = FxSize::OfScreen().AsVector();
  auto placing = [](Vector2 offset, Vector2 tiling) { return Vector4(offset.X, offset.Y, tiling.X, tiling.Y); };
  Ref<Material> material = CurrentMaterial();
  material->SetTexture("_Grain", GrainTexture);
  material->SetTexture("_Scratches", ScratchTexture);
  material->SetVector("_GrainPlacing",
                      placing(RandomPoint(), screen / FxSize::Of(GrainTexture).AsVector() / GrainSize));
  // The base offset stays until MoveScratches replaces it. Only the small jitter is new in every
  // frame.
  material->SetVector("_ScratchPlacing", placing(scratchOffset + RandomPoint() * ScratchJitter,
                                                 screen / FxSize::Of(ScratchTexture).AsVector()));
  material->SetVector("_Intensity", {Random::Range(GrainIntensityMin, GrainIntensityMax),
                                     Random::Range(ScratchIntensityMin, ScratchIntensityMax)});
  Graphics::Blit(source, destination, material);
}

void GrainScratchFx::Sanitize() {
  for (float* intensity : {&GrainIntensityMin, &GrainIntensityMax, &ScratchIntensityMin, &ScratchIntensityMax}) {
    *intensity = Mathf::Clamp(*intensity, 0, 5);
  }
  GrainSize = Mathf::Clamp(GrainSize, 0.1f, 50);
  ScratchRate = Mathf::Clamp(ScratchRate, 1, 30);
  ScratchJitter = Mathf::Clamp01(ScratchJitter);
}

void GrainScratchFx::MoveScratches() {
  if (scratchTimeLeft <= 0) {
    // The random time averages 1 / ScratchRate. At a rate of 10 it lies between 0 and 0.2 seconds,
    // so about ten positions a second come up.
    scratchTimeLeft = Random::Value() * 2 / ScratchRate;
    scratchOffset = RandomPoint();
  }
  scratchTimeLeft -= Time::DeltaTime();
}

Ref<Material> GrainScratchFx::CurrentMaterial() {
  LazyMaterial(RgbShader, rgb);
  if (!fallsBackToRgb) LazyMaterial(YuvShader, yuv);
  // YUV is used only for coloured grain on a machine that supports its shader.
  return fallsBackToRgb || Monochrome ? rgb : yuv;
}

}  // namespace game
