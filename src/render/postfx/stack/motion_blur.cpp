/*
 * Blurs the picture along its motion and mixes in earlier frames, either alone or one after the
 * other. BlurReconstruction packs the velocities, reduces them to tiles with the largest motion
 * and then filters the picture. FrameHistory keeps four past frames in a ring indexed by the frame
 * count, and weights them by age. MotionBlurFx creates both on first use and routes the picture
 * through one temporary copy; Blend must come before Push within a frame.
 */
#include "render/postfx/stack/motion_blur.h"

#include "platform/machine/system_info.h"

namespace game {
namespace {

using Format = RenderTextureFormat;

const bool hasShader = DefineFxShaders({{"MotionBlur", 9}});

namespace Ids {
const PropertyId VelocityScale = "_VelocityScale", MaxRadius = "_MaxRadius", InverseMaxRadius = "_InverseMaxRadius";
const PropertyId Velocity = "_Velocity", Tile2 = "_Tile2", Tile4 = "_Tile4", Tile8 = "_Tile8";
const PropertyId TileOffset = "_TileOffset", TileLoops = "_TileLoops", TileMax = "_TileMax";
const PropertyId NeighbourMax = "_NeighbourMax", SampleLoops = "_SampleLoops", Copy = "_Copy";
const PropertyId Luma[] = {"_Luma1", "_Luma2", "_Luma3", "_Luma4"};
const PropertyId Chroma[] = {"_Chroma1", "_Chroma2", "_Chroma3", "_Chroma4"};
const PropertyId Weight[] = {"_Weight1", "_Weight2", "_Weight3", "_Weight4"};
}  // namespace Ids

TemporaryTexture HistoryTexture(FxSize size, Format format, RenderTextureReadWrite readWrite) {
  TemporaryTexture texture(size, format, readWrite);
  texture->FilterMode = FilterMode::Point;
  return texture;
}

}  // namespace

BlurReconstruction::BlurReconstruction()
    : packedFormat(FxGraphicsUtil::Supports(Format::ARGB2101010) ? Format::ARGB2101010 : Format::ARGB32) {}

void BlurReconstruction::Record(CommandBuffer& buffer, const MotionBlurFxSettings& settings, FxSize size,
                                const RenderTarget& source, const RenderTarget& destination,
                                const Ref<Material>& material) const {
  // The blur reaches at most 5 percent of the height, and the tile size rounds that up to a
  // multiple of 8 so that tiles can be built from the one-eighth texture. For 1080 lines, maxBlur
  // is 54 and tileSize is (53 / 8 + 1) * 8 = 56.
  const int maxBlur = size.Height * 5 / 100, tileSize = ((maxBlur - 1) / 8 + 1) * 8;
  auto open = [&](PropertyId texture, int divisor, Format format) {
    FxCommands::Open(buffer, texture, size / divisor, FilterMode::Point, format, RenderTextureReadWrite::Linear);
  };
  auto reduce = [&](PropertyId from, PropertyId to, int divisor, int pass) {
    open(to, divisor, VectorFormat);
    FxCommands::BlitBound(buffer, from, to, material, pass);
    // Each intermediate is released once it has been reduced, but Velocity stays open until after
    // the final blit.
    if (from != Ids::Velocity) buffer.ReleaseTemporaryRT(from);
  };
  buffer.SetGlobalFloat(Ids::VelocityScale, settings.ShutterAngle / 360);
  buffer.SetGlobalFloat(Ids::MaxRadius, static_cast<float>(maxBlur));
  buffer.SetGlobalFloat(Ids::InverseMaxRadius, 1 / static_cast<float>(maxBlur));
  open(Ids::Velocity, 1, packedFormat);
  buffer.Blit({}, Ids::Velocity, material, 0);
  reduce(Ids::Velocity, Ids::Tile2, 2, 1);
  reduce(Ids::Tile2, Ids::Tile4, 4, 2);
  reduce(Ids::Tile4, Ids::Tile8, 8, 2);

  // Covers the step from eighth size to tile size, centred on the tile. A tile size of 56 gives 7
  // loops and an offset of (7 - 1) * -0.5 = -3, so the samples run from -3 to 3.
  const float tileLoops = static_cast<float>(tileSize / 8), tileOffset = (tileLoops - 1) * -0.5f;
  buffer.SetGlobalVector(Ids::TileOffset, {tileOffset, tileOffset});
  buffer.SetGlobalFloat(Ids::TileLoops, tileLoops);
  reduce(Ids::Tile8, Ids::TileMax, tileSize, 3);
  // Keeps the tile resolution, since this pass spreads maxima between neighbouring tiles and
  // doesn't shrink them.
  reduce(Ids::TileMax, Ids::NeighbourMax, tileSize, 4);

  // Half the sample count, kept within 1 to 64: 10 gives 5, 1 still gives 1, and 200 gives 64.
  buffer.SetGlobalFloat(Ids::SampleLoops, static_cast<float>(std::clamp(settings.SampleCount / 2, 1, 64)));
  FxCommands::BlitBound(buffer, source, destination, material, 5);
  buffer.ReleaseTemporaryRT(Ids::Velocity);
  buffer.ReleaseTemporaryRT(Ids::NeighbourMax);
}

float HistoryFrame::Weight(float strength) const {
  // The weight decays with age, and a higher strength slows the decay from a rate of 80 to 16 per
  // second. A frame 1/60 s old weighs about 0.26 at strength 0 and 0.77 at strength 1. An
  // unrecorded slot counts as 0.
  return Time == 0 ? 0 : std::exp((Time - platform::Time::Now()) * (80 - 64 * Mathf::Clamp01(strength)));
}

FrameHistory::FrameHistory()
    : useCompression(FxGraphicsUtil::Supports(Format::R8) && *SystemInfo::SupportedRenderTargetCount >= 2),
      rawFormat(FxGraphicsUtil::FirstSupported({Format::ARGB2101010, Format::ARGBHalf, Format::ARGB32})) {}

void FrameHistory::Blend(CommandBuffer& buffer, float strength, const RenderTarget& source,
                         const RenderTarget& destination, const Ref<Material>& material) const {
  for (int i = 0; i < Length; ++i) {
    // Goes from the newest frame to the oldest; adding Length keeps the index from going negative.
    // At frame 10 the slots are 1, 0, 3, 2, holding frames 9, 8, 7, 6 if none was missed. The last
    // is the slot that Push overwrites next.
    const HistoryFrame& frame = frames[(Time::FrameCount() + Length - 1 - i) % Length];
    buffer.SetGlobalTexture(Ids::Luma[i], frame.Luma);
    buffer.SetGlobalTexture(Ids::Chroma[i], frame.Chroma);
    buffer.SetGlobalFloat(Ids::Weight[i], frame.Weight(strength));
  }
  FxCommands::BlitBound(buffer, source, destination, material, useCompression ? 7 : 8);
}

void FrameHistory::Push(CommandBuffer& buffer, const RenderTarget& source, FxSize size, const Ref<Material>& material) {
  // Stores at most one picture per frame count, so a second call in the same frame leaves the slot
  // as it is.
  if (Time::FrameCount() == lastFrame) return;
  lastFrame = Time::FrameCount();
  HistoryFrame& frame = frames[lastFrame % Length] = {.Time = Time::Now()};
  if (useCompression) {
    frame.Luma = HistoryTexture(size, Format::R8, RenderTextureReadWrite::Linear);
    frame.Chroma = HistoryTexture(size, Format::R8, RenderTextureReadWrite::Linear);
    // DrawMesh takes no source picture, so the shader's main texture has to be bound by hand.
    buffer.SetGlobalTexture(Material::MainTextureProperty, source);
    buffer.SetRenderTarget({frame.Luma, frame.Chroma}, frame.Luma);
    buffer.DrawMesh(FxGraphicsUtil::FullScreenQuad(), Matrix4x4::Identity, material, 0, 6);
  } else {
    frame.Luma = HistoryTexture(size, rawFormat, RenderTextureReadWrite::Default);
    FxCommands::BlitBound(buffer, source, frame.Luma);
  }
}

bool MotionBlurFx::Active() const {
  const bool hasWork =
      (Settings().ShutterAngle > 0 && *SystemInfo::SupportsMotionVectors) || Settings().FrameBlending > 0;
  return PostFxEffect::Active() && hasWork && *SystemInfo::GraphicsDeviceType != GraphicsDeviceType::OpenGLES2;
}

void MotionBlurFx::OnDisable() {
  // Drops the stored frames but keeps the object; the emptied slots have time 0 and so weigh
  // nothing until they are filled again.
  if (history) history->Release();
}

void MotionBlurFx::Populate(CommandBuffer& buffer) {
  if (std::exchange(skipFrame, false)) return;
  const Ref<Material> material = Context().MaterialOf("MotionBlur"), copy = Context().MaterialOf("Copy");
  const RenderTarget picture = RenderTarget::Camera();
  const FxSize size = Context().Size();
  const bool blurs = Settings().ShutterAngle > 0, blends = Settings().FrameBlending > 0;
  if (blurs && !reconstruction) reconstruction.emplace();
  if (blends && !history) history.emplace();

  FxCommands::Open(buffer, Ids::Copy, size, FilterMode::Point, Context().PictureFormat());
  // With both effects on, the blurred picture goes into Copy, and blending then writes it back to
  // the camera target.
  if (blurs && blends) {
    reconstruction->Record(buffer, Settings(), size, picture, Ids::Copy, material);
  } else if (blurs || blends) {
    buffer.Blit(picture, Ids::Copy, copy, 0);
  }
  if (blends) {
    history->Blend(buffer, Settings().FrameBlending, Ids::Copy, picture, material);
    // Stores Copy, not the blended picture, so old frames don't feed back into the history and
    // leave ever longer trails.
    history->Push(buffer, Ids::Copy, size, material);
  } else if (blurs) {
    reconstruction->Record(buffer, Settings(), size, Ids::Copy, picture, material);
  }
  buffer.ReleaseTemporaryRT(Ids::Copy);
}

}  // namespace game
