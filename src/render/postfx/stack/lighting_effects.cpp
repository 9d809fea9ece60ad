/*
 * Records three camera effects as GPU commands: occlusion that darkens creases, screen-space
 * reflections, and fog. Each Populate copies settings into a shared cached material, opens
 * temporary textures by property ID, blits through numbered shader passes and ends by writing the
 * camera target. Occlusion splits this into Estimate and Apply, which must agree with CameraEvent
 * on where the result goes. Reflections need OnEnable to have built the blur level IDs first, and
 * fog takes its values from the scene's render settings. The pass numbers must match the order of
 * the passes in the shaders.
 */
#include "render/postfx/stack/lighting_effects.h"

#include "platform/graphics/render_settings.h"

namespace game {
namespace {

using Format = RenderTextureFormat;
constexpr auto Linear = RenderTextureReadWrite::Linear;

// The bool gives the call a place to run during static initialisation, before any effect asks for
// its material.
const bool hasShaders = DefineFxShaders({{"Occlusion", 9}, {"Reflection", 9}, {"Fog", 2}});

namespace OcclusionFxIds {
const PropertyId Strength = "_Strength", Radius = "_Radius", Downsample = "_Downsample", SampleCount = "_SampleCount";
const PropertyId Estimate = "_Estimate", HalfBlurred = "_HalfBlurred", Occlusion = "_Occlusion", Copy = "_Copy";
}  // namespace OcclusionFxIds

namespace ReflectionFxIds {
const PropertyId StepSize = "_StepSize", Additive = "_Additive", Backfaces = "_Backfaces", MaxSteps = "_MaxSteps";
const PropertyId Switch0 = "_Switch0", Switch1 = "_Switch1", Switch2 = "_Switch2", Switch3 = "_Switch3";
const PropertyId FullFiltering = "_FullFiltering", HalfResolution = "_HalfResolution", PixelsPerUnit = "_PixelsPerUnit";
const PropertyId EdgeFade = "_EdgeFade", BlurAmount = "_BlurAmount", MaxDistance = "_MaxDistance";
const PropertyId FadeDistance = "_FadeDistance", RayWidth = "_RayWidth", Multiplier = "_Multiplier";
const PropertyId AngleFade = "_AngleFade", AngleFadePower = "_AngleFadePower";
const PropertyId TraceSize = "_TraceSize", ScreenSize = "_ScreenSize", InverseScreenSize = "_InverseScreenSize";
const PropertyId ProjectionInfo = "_ProjectionInfo", ClipInfo = "_ClipInfo", ToPixels = "_ToPixels";
const PropertyId WorldToCamera = "_WorldToCamera", CameraToWorld = "_CameraToWorld";
const PropertyId BlurDirection = "_BlurDirection", BlurLevel = "_BlurLevel";
const PropertyId Normals = "_Normals", Hits = "_Hits", Scratch = "_Scratch", Resolved = "_Resolved";
const PropertyId Reflections = "_Reflections", Composed = "_Composed";
}  // namespace ReflectionFxIds

namespace FogFxIds {
const PropertyId Color = "_FogColor", Density = "_Density", Start = "_Start", End = "_End", Copy = "_Copy";
}

}  // namespace

OcclusionFx::Source OcclusionFx::OcclusionSource() const {
  // The G-buffer wins whenever the camera renders deferred and the settings don't refuse it;
  // UseDepthTexture matters only after that.
  if (Context().IsGBufferAvailable() && !Settings().IgnoreGBuffer) return FromGBuffer;
  return Settings().UseDepthTexture ? FromDepth : FromDepthNormals;
}

bool OcclusionFx::AmbientOnlyUsable() const {
  // Pass 7 in Apply writes into G-buffer target 0, so this mode needs the deferred path with the
  // G-buffer as source, and an HDR camera.
  return Context().IsHdr() && Settings().AmbientOnly && OcclusionSource() == FromGBuffer;
}

int OcclusionFx::CameraFlags() const {
  const Source source = OcclusionSource();
  if (source == FromGBuffer) return DepthTexture::None;
  // Both remaining sources need the depth-normals texture, and FromDepth asks for the plain depth
  // texture on top. With the G-buffer, no extra texture is requested.
  return DepthTexture::DepthNormals | (source == FromDepth ? DepthTexture::Depth : DepthTexture::None);
}

CameraEvent OcclusionFx::CameraEvent() const {
  // This must follow the branches in Apply: the debug view comes first there and overwrites the
  // picture, so it keeps the later event even if ambient-only output is usable.
  const bool writesAmbient = AmbientOnlyUsable() && !Context().ShowsView(DebugViewFxSettings::Occlusion);
  return writesAmbient ? CameraEvent::BeforeReflections : CameraEvent::BeforeImageEffectsOpaque;
}

void OcclusionFx::Populate(CommandBuffer& buffer) {
  namespace Ids = OcclusionFxIds;
  Ref<Material> material = Context().PlainMaterial("Occlusion");
  material->SetFloat(Ids::Strength, Settings().Strength);
  material->SetFloat(Ids::Radius, Settings().Radius);
  // This has to match the divisor 2 or 1 with which Estimate opens its first texture.
  material->SetFloat(Ids::Downsample, Settings().HalfResolution ? 0.5f : 1);
  material->SetInt(Ids::SampleCount, Settings().SampleCount);
  Estimate(buffer, material);
  Apply(buffer, material);
  // Estimate leaves this texture open because Apply reads it, so it can be released only here.
  buffer.ReleaseTemporaryRT(Ids::Occlusion);
}

void OcclusionFx::Estimate(CommandBuffer& buffer, const Ref<Material>& material) const {
  namespace Ids = OcclusionFxIds;
  auto open = [&](PropertyId texture, int divisor) {
    FxCommands::Open(buffer, texture, Context().Size() / divisor, FilterMode::Bilinear, Format::ARGB32, Linear);
  };
  auto blur = [&](PropertyId from, PropertyId to, int pass) {
    // Blur targets have the full size, so the first blur also scales a half-size estimate up:
    // 960x540 becomes 1920x1080.
    open(to, 1);
    FxCommands::BlitBound(buffer, from, to, material, pass);
    buffer.ReleaseTemporaryRT(from);
  };
  open(Ids::Estimate, Settings().HalfResolution ? 2 : 1);
  // The enum value is the pass index, 0 to 2, so reordering Source would run the wrong pass. There
  // is no source picture to hand over.
  buffer.Blit({}, Ids::Estimate, material, OcclusionSource());
  // The first blur has one pass for G-buffer input and another for the depth sources; the second
  // blur is the same for both.
  blur(Ids::Estimate, Ids::HalfBlurred, OcclusionSource() == FromGBuffer ? 4 : 3);
  blur(Ids::HalfBlurred, Ids::Occlusion, 5);
}

void OcclusionFx::Apply(CommandBuffer& buffer, const Ref<Material>& material) const {
  namespace Ids = OcclusionFxIds;
  const RenderTarget picture = RenderTarget::Camera();
  if (Context().ShowsView(DebugViewFxSettings::Occlusion)) {
    FxCommands::BlitBound(buffer, Ids::Occlusion, picture, material, 8);
    // Marks the context as interrupted, so effects that check Active later in this frame stay off
    // and don't draw over the debug view.
    Context().Interrupt();
  } else if (AmbientOnlyUsable()) {
    // Two colour targets are written at once, which a blit to a single destination can't do, hence
    // the full-screen quad.
    buffer.SetRenderTarget({RenderTarget::GBuffer(0), picture}, picture);
    buffer.DrawMesh(FxGraphicsUtil::FullScreenQuad(), Matrix4x4::Identity, material, 0, 7);
  } else {
    // The pass needs the picture as input while writing to the camera target, so it reads from a
    // copy.
    FxCommands::Open(buffer, Ids::Copy, Context().Size(), FilterMode::Bilinear, Context().PictureFormat());
    buffer.Blit(picture, Ids::Copy, Context().MaterialOf("Copy"), 0);
    FxCommands::BlitBound(buffer, Ids::Copy, picture, material, 6);
    buffer.ReleaseTemporaryRT(Ids::Copy);
  }
}

void ReflectionFx::OnEnable() {
  // Clearing first keeps the list at one ID per level when the effect is enabled again. The names
  // run from _Blurred0 to _Blurred4.
  blurLevelIds.clear();
  for (int level = 0; level < BlurLevels; ++level) blurLevelIds.emplace_back("_Blurred" + std::to_string(level));
}

/// What it leaves open ends with the camera.
void ReflectionFx::Populate(CommandBuffer& buffer) {
  namespace Ids = ReflectionFxIds;
  // Quality 0 traces at full size and any other value at half; SetSettings tells the shader the
  // same through HalfResolution.
  const FxSize traced = Context().Size() / (Settings().Quality == 0 ? 1 : 2);
  const Format format = Context().IsHdr() ? Format::ARGBHalf : Format::ARGB32;
  const RenderTarget picture = RenderTarget::Camera();
  Ref<Material> material = Context().MaterialOf("Reflection");
  SetSettings(*material);
  SetView(*material, traced);

  // A size of -1 means the camera's own pixel size. FxCommands::Open would raise it to at least
  // one pixel, so this call goes to the buffer directly.
  buffer.GetTemporaryRT(Ids::Normals, -1, -1, 0, FilterMode::Point, Format::ARGB32, Linear);
  FxCommands::Open(buffer, Ids::Hits, traced, FilterMode::Bilinear, Format::ARGBHalf, Linear);
  for (int level = 0; level < BlurLevels; ++level) {
    // Each level halves the one before: a traced width of 960 gives 960, 480, 240, 120 and 60.
    FxCommands::Open(buffer, At(blurLevelIds, level), traced >> level, FilterMode::Bilinear, format);
  }
  FxCommands::Open(buffer, Ids::Resolved, traced, Switch3 ? FilterMode::Point : FilterMode::Bilinear, format);
  FxCommands::Open(buffer, Ids::Reflections, traced, FilterMode::Point, format);

  // The order follows the data: normals and hits first, then the resolved colours, which fill blur
  // level 0, from which the smaller levels and at last Reflections are made.
  buffer.Blit(picture, Ids::Normals, material, 6);
  buffer.Blit(picture, Ids::Hits, material, 0);
  buffer.Blit(picture, Ids::Resolved, material, 5);
  buffer.Blit(Ids::Resolved, blurLevelIds.front(), material, 8);
  BlurLevelByLevel(buffer, material, traced, format);
  buffer.Blit(blurLevelIds.front(), Ids::Reflections, material, 3);

  // Composed has the full screen size even if tracing ran at half. It is needed because the
  // picture can't be read and overwritten in one blit.
  FxCommands::Open(buffer, Ids::Composed, Context().Size(), FilterMode::Bilinear, format);
  buffer.Blit(picture, Ids::Composed, material, 1);
  buffer.Blit(Ids::Composed, picture);
  buffer.ReleaseTemporaryRT(Ids::Composed);
}

void ReflectionFx::SetSettings(Material& material) const {
  namespace Ids = ReflectionFxIds;
  const ReflectionFxSettings& settings = Settings();
  material.SetInt(Ids::StepSize, settings.StepSize);
  material.SetInt(Ids::Additive, settings.BlendMode == 1);
  material.SetInt(Ids::Backfaces, settings.ReflectBackfaces);
  material.SetInt(Ids::MaxSteps, settings.MaxSteps);
  material.SetInt(Ids::FullFiltering, 0);
  material.SetInt(Ids::HalfResolution, settings.Quality != 0);
  material.SetInt(Ids::Switch0, Switch0);
  material.SetInt(Ids::Switch1, Switch1);
  material.SetInt(Ids::Switch2, Switch2);
  material.SetInt(Ids::Switch3, Switch3);
  material.SetFloat(Ids::EdgeFade, settings.ScreenEdgeFade);
  material.SetFloat(Ids::BlurAmount, settings.BlurAmount);
  material.SetFloat(Ids::MaxDistance, settings.MaxDistance);
  material.SetFloat(Ids::FadeDistance, settings.FadeDistance);
  material.SetFloat(Ids::RayWidth, settings.RayWidth);
  material.SetFloat(Ids::Multiplier, settings.Multiplier);
  material.SetFloat(Ids::AngleFade, settings.AngleFade);
  material.SetFloat(Ids::AngleFadePower, settings.AngleFadePower);
}

void ReflectionFx::SetView(Material& material, FxSize traced) const {
  namespace Ids = ReflectionFxIds;
  const Camera& camera = *Context().Camera;
  const Vector2 screen = Context().Size().AsVector(), half = screen / 2;
  const Matrix4x4 projection = camera.ProjectionMatrix();
  const float near = camera.NearClipPlane, far = camera.FarClipPlane;
  // Pi / 360 turns the angle into half of it in radians. With 90 degrees and a width of 1920 the
  // result is 1920 / (-2 * 1) = -960; the sign is negative on purpose of the formula, so keep it
  // with the shader.
  material.SetFloat(Ids::PixelsPerUnit, screen.X / (-2 * std::tan(camera.FieldOfView * Mathf::Pi / 360)));
  material.SetVector(Ids::TraceSize, Vector3(traced.AsVector()));
  material.SetVector(Ids::ScreenSize, Vector3(screen));
  material.SetVector(Ids::InverseScreenSize, Vector3(Vector2::One / screen));
  material.SetVector(Ids::ProjectionInfo, FxGraphicsUtil::ProjectionInfo(projection, Context().Size()));
  // An infinite far plane would put infinities into the vector, so the limit after dividing all
  // three parts by far is used. For near 0.3 and far 1000 the finite form is (300, -999.7, 1000).
  material.SetVector(Ids::ClipInfo, std::isinf(far) ? Vector4(near, -1, 1) : Vector4(near * far, near - far, far));
  // Scaling by half the screen and then shifting by it maps -1..1 to pixels: at width 1920, -1
  // gives 0 and 1 gives 1920.
  material.SetMatrix(Ids::ToPixels, Matrix4x4::TRS(half, Quaternion::Identity, {half, 1}) * projection);
  material.SetMatrix(Ids::WorldToCamera, camera.WorldToCameraMatrix());
  material.SetMatrix(Ids::CameraToWorld, camera.CameraToWorldMatrix());
}

void ReflectionFx::BlurLevelByLevel(CommandBuffer& buffer, const Ref<Material>& material, FxSize traced,
                                    Format format) const {
  namespace Ids = ReflectionFxIds;
  // Starts at 1 because Populate has already filled level 0, and each round reads the level just
  // finished.
  for (int level = 1; level < BlurLevels; ++level) {
    FxCommands::Open(buffer, Ids::Scratch, traced >> level, FilterMode::Bilinear, format);
    // Direction and level are recorded as global values, so they change between the blits. Values
    // set on the material would be applied while recording, and the last ones would hold for each
    // blit.
    buffer.SetGlobalVector(Ids::BlurDirection, {1, 0});
    buffer.SetGlobalFloat(Ids::BlurLevel, static_cast<float>(level - 1));
    buffer.Blit(blurLevelIds[level - 1], Ids::Scratch, material, 2);
    buffer.SetGlobalVector(Ids::BlurDirection, {0, 1});
    buffer.Blit(Ids::Scratch, blurLevelIds[level], material, 2);
    buffer.ReleaseTemporaryRT(Ids::Scratch);
  }
}

bool FogFx::Active() const { return PostFxEffect::Active() && Context().IsGBufferAvailable() && *RenderSettings::Fog; }

void FogFx::Populate(CommandBuffer& buffer) {
  namespace Ids = FogFxIds;
  static constexpr std::array keywords{"FOG_LINEAR", "FOG_EXPONENTIAL", "FOG_EXPONENTIAL_SQUARED"};
  Ref<Material> material = Context().PlainMaterial("Fog");
  material->SetColor(Ids::Color, *RenderSettings::FogColor);
  material->SetFloat(Ids::Density, *RenderSettings::FogDensity);
  material->SetFloat(Ids::Start, *RenderSettings::FogStartDistance);
  material->SetFloat(Ids::End, *RenderSettings::FogEndDistance);
  // Modes 1 to 3 map to indices 0 to 2, so 2 enables FOG_EXPONENTIAL; other values enable no
  // keyword. PlainMaterial has cleared the keyword of the previous frame, which would otherwise
  // stay on.
  if (int mode = *RenderSettings::FogMode; mode >= 1 && mode <= 3) material->EnableKeyword(keywords[mode - 1]);

  FxCommands::Open(buffer, Ids::Copy, Context().Size(), FilterMode::Bilinear, Context().PictureFormat(),
                   RenderTextureReadWrite::Default, 24);
  buffer.Blit(RenderTarget::Camera(), Ids::Copy);
  // The fog pass reads the copy and writes the camera target; pass 1 is the variant that leaves
  // out the skybox.
  buffer.Blit(Ids::Copy, RenderTarget::Camera(), material, Settings().ExcludeSkybox ? 1 : 0);
  buffer.ReleaseTemporaryRT(Ids::Copy);
}

}  // namespace game
