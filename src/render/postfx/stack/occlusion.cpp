/*
 * Estimates how much nearby geometry shades each pixel, blurs the estimate twice and applies it to
 * the camera's picture. OcclusionSource makes the central choice: the camera flags, the first
 * pass, the blur and the ambient-only mode all depend on it. Populate prepares the material, then
 * runs Estimate and Apply, which hand over the result in the Occlusion texture.
 */
#include "render/postfx/stack/occlusion.h"

namespace game {
namespace {

using Format = RenderTextureFormat;
constexpr auto Linear = RenderTextureReadWrite::Linear;

const bool hasShader = DefineFxShaders({{"Occlusion", 9}});

namespace Ids {
const PropertyId Strength = "_Strength", Radius = "_Radius", Downsample = "_Downsample", SampleCount = "_SampleCount";
const PropertyId Estimate = "_Estimate", HalfBlurred = "_HalfBlurred", Occlusion = "_Occlusion", Copy = "_Copy";
}  // namespace Ids

}  // namespace

OcclusionFx::Source OcclusionFx::OcclusionSource() const {
  if (Context().IsGBufferAvailable() && !Settings().IgnoreGBuffer) return FromGBuffer;
  return Settings().UseDepthTexture ? FromDepth : FromDepthNormals;
}

bool OcclusionFx::AmbientOnlyUsable() const {
  return Context().IsHdr() && Settings().AmbientOnly && OcclusionSource() == FromGBuffer;
}

int OcclusionFx::CameraFlags() const {
  const Source source = OcclusionSource();
  // The deferred path already supplies depth and normals, so the camera needn't render them again.
  if (source == FromGBuffer) return DepthTexture::None;
  return DepthTexture::DepthNormals | (source == FromDepth ? DepthTexture::Depth : DepthTexture::None);
}

CameraEvent OcclusionFx::CameraEvent() const {
  // If this condition and the branches in Apply drift apart, the result is written at the wrong
  // point of the frame.
  const bool writesAmbient = AmbientOnlyUsable() && !Context().ShowsView(DebugViewFxSettings::Occlusion);
  return writesAmbient ? CameraEvent::BeforeReflections : CameraEvent::BeforeImageEffectsOpaque;
}

void OcclusionFx::Populate(CommandBuffer& buffer) {
  // The cached material is shared, so all values are set anew before recording.
  Ref<Material> material = Context().PlainMaterial("Occlusion");
  material->SetFloat(Ids::Strength, Settings().Strength);
  material->SetFloat(Ids::Radius, Settings().Radius);
  material->SetFloat(Ids::Downsample, Settings().HalfResolution ? 0.5f : 1);
  material->SetInt(Ids::SampleCount, Settings().SampleCount);
  Estimate(buffer, material);
  Apply(buffer, material);
  buffer.ReleaseTemporaryRT(Ids::Occlusion);
}

void OcclusionFx::Estimate(CommandBuffer& buffer, const Ref<Material>& material) const {
  auto open = [&](PropertyId texture, int divisor) {
    FxCommands::Open(buffer, texture, Context().Size() / divisor, FilterMode::Bilinear, Format::ARGB32, Linear);
  };
  auto blur = [&](PropertyId from, PropertyId to, int pass) {
    // Opens the target before the blit and releases the source after it, so just two of these
    // textures are open at a time.
    open(to, 1);
    FxCommands::BlitBound(buffer, from, to, material, pass);
    buffer.ReleaseTemporaryRT(from);
  };
  open(Ids::Estimate, Settings().HalfResolution ? 2 : 1);
  // Passes 0, 1 and 2 correspond to the values of Source.
  buffer.Blit({}, Ids::Estimate, material, OcclusionSource());
  blur(Ids::Estimate, Ids::HalfBlurred, OcclusionSource() == FromGBuffer ? 4 : 3);
  blur(Ids::HalfBlurred, Ids::Occlusion, 5);
}

void OcclusionFx::Apply(CommandBuffer& buffer, const Ref<Material>& material) const {
  const RenderTarget picture = RenderTarget::Camera();
  // Tested first so that the debug view wins over both normal outputs, as it does in CameraEvent.
  if (Context().ShowsView(DebugViewFxSettings::Occlusion)) {
    FxCommands::BlitBound(buffer, Ids::Occlusion, picture, material, 8);
    Context().Interrupt();
  } else if (AmbientOnlyUsable()) {
    // The picture also serves as the depth target; occlusion goes to G-buffer target 0 and the
    // picture in one draw.
    buffer.SetRenderTarget({RenderTarget::GBuffer(0), picture}, picture);
    buffer.DrawMesh(FxGraphicsUtil::FullScreenQuad(), Matrix4x4::Identity, material, 0, 7);
  } else {
    FxCommands::Open(buffer, Ids::Copy, Context().Size(), FilterMode::Bilinear, Context().PictureFormat());
    buffer.Blit(picture, Ids::Copy, Context().MaterialOf("Copy"), 0);
    // Reads the picture from Copy, because source and destination would otherwise be the same
    // target.
    FxCommands::BlitBound(buffer, Ids::Copy, picture, material, 6);
    buffer.ReleaseTemporaryRT(Ids::Copy);
  }
}

}  // namespace game
