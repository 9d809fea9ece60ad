/*
 * Records the commands that trace screen reflections, blur them into a chain of shrinking textures
 * and blend the result into the camera picture. OnEnable has to name the blur levels before
 * Populate runs, because Populate looks them up by index. Populate loads settings and camera
 * values into the material, opens the targets, then records blits that build on targets filled
 * earlier. The textures are shared between the steps through the names in Ids.
 */
#include "render/postfx/stack/reflection.h"

namespace game {
namespace {

using Format = RenderTextureFormat;
constexpr auto Linear = RenderTextureReadWrite::Linear;

// The 9 covers the pass indices drawn below, the highest of which is 8.
const bool hasShader = DefineFxShaders({{"Reflection", 9}});

namespace Ids {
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
}  // namespace Ids

}  // namespace

void ReflectionFx::OnEnable() {
  blurLevelIds.clear();
  // Clearing first keeps the list at _Blurred0 to _Blurred4 when the effect is enabled again.
  for (int level = 0; level < BlurLevels; ++level) blurLevelIds.emplace_back("_Blurred" + std::to_string(level));
}

/// Does not release all temporary textures: the camera releases the others when it has finished.
void ReflectionFx::Populate(CommandBuffer& buffer) {
  // Quality 0 traces at full size and other values at half: 1920 by 1080 becomes 960 by 540.
  const FxSize traced = Context().Size() / (Settings().Quality == 0 ? 1 : 2);
  const Format format = Context().IsHdr() ? Format::ARGBHalf : Format::ARGB32;
  const RenderTarget picture = RenderTarget::Camera();
  Ref<Material> material = Context().MaterialOf("Reflection");
  SetSettings(*material);
  SetView(*material, traced);

  // Normals are data, not colours, so the texture is linear and point sampled.
  buffer.GetTemporaryRT(Ids::Normals, -1, -1, 0, FilterMode::Point, Format::ARGB32, Linear);
  FxCommands::Open(buffer, Ids::Hits, traced, FilterMode::Bilinear, Format::ARGBHalf, Linear);
  // Each level halves the one before: a traced width of 960 gives 960, 480, 240, 120 and 60.
  for (int level = 0; level < BlurLevels; ++level) {
    FxCommands::Open(buffer, At(blurLevelIds, level), traced >> level, FilterMode::Bilinear, format);
  }
  FxCommands::Open(buffer, Ids::Resolved, traced, Switch3 ? FilterMode::Point : FilterMode::Bilinear, format);
  FxCommands::Open(buffer, Ids::Reflections, traced, FilterMode::Point, format);

  buffer.Blit(picture, Ids::Normals, material, 6);
  buffer.Blit(picture, Ids::Hits, material, 0);
  buffer.Blit(picture, Ids::Resolved, material, 5);
  // Level 0 must be filled before the blur, which starts at level 1 and reads the level below it.
  buffer.Blit(Ids::Resolved, blurLevelIds.front(), material, 8);
  BlurLevelByLevel(buffer, material, traced, format);
  // Only level 0 is passed as the source, so this pass can reach the other levels only by their
  // names.
  buffer.Blit(blurLevelIds.front(), Ids::Reflections, material, 3);

  // The blend reads the camera picture, so it goes to a separate texture first and is then copied
  // back.
  FxCommands::Open(buffer, Ids::Composed, Context().Size(), FilterMode::Bilinear, format);
  buffer.Blit(picture, Ids::Composed, material, 1);
  buffer.Blit(Ids::Composed, picture);
  buffer.ReleaseTemporaryRT(Ids::Composed);
}

void ReflectionFx::SetSettings(Material& material) const {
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
  const Camera& camera = *Context().Camera;
  const Vector2 screen = Context().Size().AsVector(), half = screen / 2;
  const Matrix4x4 projection = camera.ProjectionMatrix();
  const float near = camera.NearClipPlane, far = camera.FarClipPlane;
  // Pi / 360 halves the angle and converts degrees to radians. At 90 degrees the tangent is 1, so
  // a width of 1920 gives -960.
  material.SetFloat(Ids::PixelsPerUnit, screen.X / (-2 * std::tan(camera.FieldOfView * Mathf::Pi / 360)));
  material.SetVector(Ids::TraceSize, Vector3(traced.AsVector()));
  material.SetVector(Ids::ScreenSize, Vector3(screen));
  material.SetVector(Ids::InverseScreenSize, Vector3(Vector2::One / screen));
  material.SetVector(Ids::ProjectionInfo, FxGraphicsUtil::ProjectionInfo(projection, Context().Size()));
  // An infinite far plane would make the products infinite. The first vector is the second divided
  // by far, taken to its limit: near, -1, 1.
  material.SetVector(Ids::ClipInfo, std::isinf(far) ? Vector4(near, -1, 1) : Vector4(near * far, near - far, far));
  // Projection applies first, then -1 to 1 is scaled and shifted to pixels. With a width of 1920,
  // half is 960, so -1 lands on 0 and 1 on 1920.
  material.SetMatrix(Ids::ToPixels, Matrix4x4::TRS(half, Quaternion::Identity, {half, 1}) * projection);
  material.SetMatrix(Ids::WorldToCamera, camera.WorldToCameraMatrix());
  material.SetMatrix(Ids::CameraToWorld, camera.CameraToWorldMatrix());
}

// Fills levels 1 to 4, each from the level before. The horizontal blit also shrinks the picture,
// as the scratch texture already has the size of the new level; the vertical blit keeps that size.
void ReflectionFx::BlurLevelByLevel(CommandBuffer& buffer, const Ref<Material>& material, FxSize traced,
                                    Format format) const {
  for (int level = 1; level < BlurLevels; ++level) {
    FxCommands::Open(buffer, Ids::Scratch, traced >> level, FilterMode::Bilinear, format);
    // Direction and level are recorded as buffer commands because they change between draws.
    // Values set on the material now would not be replayed in step with the blits.
    buffer.SetGlobalVector(Ids::BlurDirection, {1, 0});
    buffer.SetGlobalFloat(Ids::BlurLevel, static_cast<float>(level - 1));
    buffer.Blit(blurLevelIds[level - 1], Ids::Scratch, material, 2);
    buffer.SetGlobalVector(Ids::BlurDirection, {0, 1});
    buffer.Blit(Ids::Scratch, blurLevelIds[level], material, 2);
    // The next round opens the same name at a smaller size, so this one is released first.
    buffer.ReleaseTemporaryRT(Ids::Scratch);
  }
}

}  // namespace game
