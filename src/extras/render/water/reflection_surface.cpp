/*
 * Renders the scene mirrored at a surface into a texture of half the camera's size and hands it to
 * the water's material. OnSurfaceWillRender leads to RenderFor, which skips cameras already served
 * in this frame, creates the mirror camera on first use and calls RenderReflection. One mirror
 * camera with one texture serves all viewers.
 */
#include "extras/render/water/reflection_surface.h"

#include "extras/render/water/water_depth_quality.h"
#include "render/water/water_material.h"
#include "ui/building/component_util.h"

namespace game {

void ReflectionSurface::SetupMirrorCamera(Camera& camera, int layers) {
  camera.CullingMask = PlanarReflection::WithoutWater(layers);
  camera.BackgroundColor = Color::Black;
  // A disabled camera does not render by itself, only when RenderReflection asks for it.
  camera.SetEnabled(false);
}

// Sets the clear flags to a plain colour, so a sky has to be chosen after this call.
void ReflectionSurface::SetupFlatCamera(Camera& camera) {
  camera.DepthTextureMode = DepthTexture::None;
  camera.BackgroundColor = Color::Black;
  camera.ClearFlags = CameraClear::Color;
  camera.RenderingPath = CameraPath::Forward;
}

Ref<RenderTexture> ReflectionSurface::CreateHalfSizeTexture(const Camera& camera) {
  // The lower limit matters for tiny cameras: a height of 1 halves to 0 and is raised to 1 again.
  const FxSize size = (FxSize::OfCamera(camera) / 2).AtLeastOne();
  Ref<RenderTexture> texture = New<RenderTexture>(size.Width, size.Height, 24);
  texture->HideFlags = FxHideFlags::NotSaved;
  return texture;
}

void ReflectionSurface::UseReflectiveKeywords() {
  WaterKeywords::Choose(WaterKeywords::Modes[WaterKeywords::Reflective], WaterKeywords::Modes[WaterKeywords::Simple]);
}
void ReflectionSurface::UseSimpleKeywords() {
  WaterKeywords::Choose(WaterKeywords::Modes[WaterKeywords::Simple], WaterKeywords::Modes[WaterKeywords::Reflective]);
}

void ReflectionSurface::Awake() {
  // The material of the quality component takes precedence over one that was set before.
  if (Ref<WaterDepthQuality> quality = GetComponent<WaterDepthQuality>()) TargetMaterial = quality->Material;
}

// Returns true in every case, also when nothing was rendered.
bool ReflectionSurface::RenderFor(const Ref<Camera>& camera) {
  // The mirror camera also sees surfaces outside of the water's layer. It must not render their reflections again.
  if (camera == MirrorCamera || !renderedThisFrame.Add(camera)) return true;
  // Name and texture size come from the first camera; later ones reuse them.
  if (!MirrorCamera) MirrorCamera = CreateMirrorCamera(*camera);
  RenderReflection(*camera, *MirrorCamera);
  return true;
}

void ReflectionSurface::OnSurfaceWillRender(const Ref<Transform>&, const Ref<Camera>& camera) {
  RenderFor(camera);
  // Also done if RenderFor skipped the rendering, as the texture still holds the last reflection.
  if (MirrorCamera && TargetMaterial) TargetMaterial->SetTexture(TexturePropertyName, MirrorCamera->TargetTexture);
}

Ref<Camera> ReflectionSurface::CreateMirrorCamera(const Camera& camera) const {
  const std::string name = Name() + " mirrored for " + camera.Name();
  Ref<GameObject> object = GameObject::Find(name);
  if (!object) object = GameObject::Create(name);
  Ref<Camera> mirror = ComponentUtil::GetOrAdd<Camera>(object);
  mirror->ClearFlags = ReflectSkybox ? CameraClear::Skybox : CameraClear::Color;
  SetupMirrorCamera(*mirror, ReflectLayers);
  // A mirror camera found by its name keeps the texture it already has.
  if (!mirror->TargetTexture) mirror->TargetTexture = CreateHalfSizeTexture(camera);
  return mirror;
}

void ReflectionSurface::RenderReflection(const Camera& camera, Camera& mirror) {
  // A material without the property could not show the reflection, so rendering it is spared.
  // Without a material it is still rendered, for users of MirrorCamera.
  if (TargetMaterial && !TargetMaterial->HasProperty(TexturePropertyName)) return;
  SetupFlatCamera(mirror);
  mirror.CullingMask = PlanarReflection::WithoutWater(ReflectLayers);
  mirror.BackgroundColor = ClearColor;
  // Has to follow SetupFlatCamera, which resets the flags.
  if (ReflectSkybox) mirror.ClearFlags = CameraClear::Skybox;
  if (Ref<Skybox> sky = camera.GetComponent<Skybox>(); ReflectSkybox && sky) {
    Ref<Skybox> mirrored = mirror.GetComponent<Skybox>();
    (mirrored ? mirrored : mirror.GetGameObject()->AddComponent<Skybox>())->Material = sky->Material;
  }
  LastCameraPosition = camera.GetTransform()->Position();
  // Place also moves the mirror camera, so it has to run before the projection is set. The oblique
  // projection then cuts the image off at the water's plane.
  const Vector4 clipPlane = PlanarReflection::Place(mirror, camera, MirrorPlane::Of(*GetTransform(), ClipPlaneOffset));
  mirror.SetProjectionMatrix(PlanarReflection::Oblique(camera.ProjectionMatrix(), clipPlane));
  PlanarReflection::RenderMirrored(mirror);
}

}  // namespace game
