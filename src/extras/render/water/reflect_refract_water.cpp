/*
 * Moves the waves of a water material and, just before a camera renders the water, renders the
 * scene into the textures which that material shows. OnWillRenderObject first finds the mode,
 * because CurrentMode decides which of the two auxiliary cameras are prepared. Both take over the
 * viewer's lens and sky before they render, and the shader keywords are set last to fit the mode.
 */
#include "extras/render/water/reflect_refract_water.h"

#include "platform/machine/quality.h"

namespace game {
namespace {

using Ids = WaterShaderIds;

PerRun<bool> isMirroring = false;  // prevents water in a mirror from reflecting again

}  // namespace

// A missing material or an unknown tag counts as Simple, which needs no auxiliary camera.
int ReflectRefractWater::SupportedModeOf(const GameObject& object) {
  const Ref<Material> material = WaterMaterial::Of(object);
  const std::string mode = material ? material->GetTag(Ids::ModeTag) : "";
  return mode == "Refractive"   ? WaterKeywords::Refractive
         : mode == "Reflective" ? WaterKeywords::Reflective
                                : WaterKeywords::Simple;
}

void ReflectRefractWater::UpdateCameraModes(const Camera& source, const Ref<Camera>& destination) {
  // Views that the current mode does not use arrive here as null.
  if (!destination) return;
  PlanarReflection::CopyLens(source, *destination);
  if (source.ClearFlags != CameraClear::Skybox) return;
  // The destination needs a Skybox component of its own when the viewer clears with the sky.
  const Ref<Skybox> seen = source.GetComponent<Skybox>(), mirrored = destination->GetComponent<Skybox>();
  mirrored->SetEnabled(seen && seen->Material);
  if (mirrored->Enabled()) mirrored->Material = seen->Material;
}

void ReflectRefractWater::Update() {
  const Ref<Material> material = WaterMaterial::Of(*this);
  if (!material) return;
  const Vector4 scales = Vector4(1, 1, 0.4f, 0.45f) * material->GetFloat(Ids::WaveScale);
  const Vector4 speed = Vector4::Scale(material->GetVector(Ids::WaveSpeed), scales);
  // Whole turns are dropped in double precision, so that the offset stays exact when a level runs
  // for long. The result lies between -0.5 and 0.5: a rate of 1 after 15 seconds gives 0.75, which
  // becomes -0.25, the same place in a repeating texture.
  auto way = [time = Time::TimeSinceLevelLoad() / 20.0](float rate) {
    return static_cast<float>(std::remainder(rate * time, 1.0));
  };
  material->SetVector(Ids::WaveOffset, {way(speed.X), way(speed.Y), way(speed.Z), way(speed.W)});
  material->SetVector(Ids::WaveScales, scales);
}

void ReflectRefractWater::OnWillRenderObject() {
  if (*isMirroring || !WaterMaterial::IsBeingShown(*this)) return;
  const auto inside = Overriding(*isMirroring, true);
  const Ref<Camera> viewer = Camera::Current();
  // Has to come before CreateWaterObjects, which reads it through CurrentMode.
  SupportedMode = SupportedModeOf(*GetGameObject());
  const auto [mirror, below] = CreateWaterObjects(viewer);
  const auto lights =
      Overriding(*QualitySettings::PixelLightCount, DisablePixelLights ? 0 : *QualitySettings::PixelLightCount);
  UpdateCameraModes(*viewer, mirror);
  UpdateCameraModes(*viewer, below);
  if (mirror) RenderReflection(*viewer, *mirror);
  if (below) RenderRefraction(*viewer, *below);
  WaterKeywords::UseMode(CurrentMode());
}

void ReflectRefractWater::OnDisable() {
  reflection.DestroyAll();
  refraction.DestroyAll();
}

// Counts on the modes being ordered from Simple over Reflective to Refractive, so that Refractive
// gets both cameras.
std::pair<Ref<Camera>, Ref<Camera>> ReflectRefractWater::CreateWaterObjects(const Ref<Camera>& viewer) {
  return {CurrentMode() >= WaterKeywords::Reflective ? reflection.Prepare(*this, viewer, TextureSize) : nullptr,
          CurrentMode() >= WaterKeywords::Refractive ? refraction.Prepare(*this, viewer, TextureSize) : nullptr};
}

void ReflectRefractWater::RenderReflection(const Camera& viewer, Camera& mirror) const {
  // The water's plane becomes the near plane of the projection, which cuts off what lies below the
  // surface and would otherwise show up in the reflection.
  const Vector4 clipPlane = PlanarReflection::Place(mirror, viewer, MirrorPlane::Of(*GetTransform(), ClipPlaneOffset));
  mirror.SetProjectionMatrix(viewer.CalculateObliqueMatrix(clipPlane));
  mirror.CullingMask = PlanarReflection::WithoutWater(ReflectLayers);
  PlanarReflection::RenderMirrored(mirror);
  mirror.GetTransform()->SetPosition(viewer.GetTransform()->Position());
  WaterMaterial::Of(*this)->SetTexture(Ids::Reflection, reflection.Texture);
}

void ReflectRefractWater::RenderRefraction(const Camera& viewer, Camera& below) const {
  // Comes first because the clip plane is calculated in the space of this camera.
  below.SetWorldToCameraMatrix(viewer.WorldToCameraMatrix());
  const Vector4 clipPlane =
      PlanarReflection::CameraSpacePlane(below, MirrorPlane::Of(*GetTransform(), ClipPlaneOffset), -1);
  below.SetProjectionMatrix(viewer.CalculateObliqueMatrix(clipPlane));
  below.CullingMask = PlanarReflection::WithoutWater(RefractLayers);
  below.GetTransform()->SetPose(viewer.GetTransform()->Position(), viewer.GetTransform()->Rotation());
  below.Render();
  WaterMaterial::Of(*this)->SetTexture(Ids::Refraction, refraction.Texture);
}

}  // namespace game
