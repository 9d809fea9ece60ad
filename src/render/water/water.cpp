/*
 * Draws the extra views that water needs and keeps its shaders up to date. When a surface is about
 * to be shown, its callback takes the current camera as viewer, prepares a second camera, places
 * it against the water plane, renders it and hands the texture to the surface's material. Such a
 * camera can trigger the callbacks again, so ReflectiveWater and ReflectRefractWater each set a
 * flag while they render, and ReflectionSurface remembers the cameras it has served in the frame.
 * Materials are shared and keywords are global, so the last writer decides for all surfaces that
 * use them.
 */
#include "render/water/water.h"

#include "platform/machine/preferences.h"
#include "platform/machine/quality.h"
#include "platform/physics/terrain.h"
#include "ui/building/component_util.h"

namespace game {
namespace {

using Ids = WaterShaderIds;

// A water that a mirror camera sees does not mirror once more.
PerRun<bool> insideReflectiveWater = false, insideRefractiveWater = false;

/// Gives a variable another value until the end of the scope.
template <class T>
auto Overriding(T& variable, T value) {
  // The exchange happens while the lambda is built, so the new value holds at once. Keep the
  // result in a named variable: a discarded one would restore the old value immediately.
  return ScopeExit([&variable, before = std::exchange(variable, value)] { variable = before; });
}

Ref<Material> SurfaceMaterial(const ComponentSearch& water) {
  Ref<Renderer> renderer = water.GetComponent<Renderer>();
  return renderer ? renderer->SharedMaterial() : nullptr;
}

// The order matters: a material proves that there is a renderer, so the next test can dereference
// it.
bool IsBeingShown(const Behaviour& water) {
  return water.Enabled() && SurfaceMaterial(water) && water.GetComponent<Renderer>()->Enabled && Camera::Current();
}

/// From 128 m before the origin to 128 m behind it; 8 m below the level 0 and more is full alpha.
Ref<Texture2D> BakeTerrainDepth(const Terrain& terrain) {
  constexpr int side = 256;
  // Stretches 256 texels over the whole span, so that the last one lies at the far edge: texel 0
  // gives -128, texel 255 gives about 127.996.
  auto world = [](int texel) { return texel * (side + 1.0f) / side - side / 2; };
  // Added to each sample, which turns heights relative to the terrain into world heights.
  const float base = terrain.GetTransform()->Position().Y;
  std::vector<Color32> pixels(side * side);
  // Row by row: i % side runs along X and i / side along Z, so pixel 257 is texel 1 in both
  // directions.
  for (int i = 0; Color32 & pixel : pixels) {
    const float height = terrain.SampleHeight({world(i % side), 0, world(i / side)}) + base;
    // At height -2, 0.25 * 255 = 63.75 becomes 64. Land above level 0 is clamped to 0, and ground
    // deeper than 8 m to 255.
    pixel.A = static_cast<std::uint8_t>(Mathf::RoundToInt(Mathf::Clamp01(-height * 0.125f) * 255));
    ++i;
  }
  Ref<Texture2D> texture = New<Texture2D>(side, side, TextureFormat::Alpha8, false);
  texture->SetPixels32(pixels);
  // Beyond the baked square the depth of its edge goes on, instead of the opposite edge appearing.
  texture->WrapMode = WrapMode::Clamp;
  texture->Apply();
  return texture;
}

}  // namespace

void WaterKeywords::Choose(const std::string& on, const std::string& off) {
  Shader::EnableKeyword(on);
  Shader::DisableKeyword(off);
}

// Goes through all the modes, so that no keyword of an earlier mode stays on. A mode outside of
// the table turns all three off.
void WaterKeywords::UseMode(int mode) {
  for (int each = 0; const std::string& keyword : Modes)
    each++ == mode ? Shader::EnableKeyword(keyword) : Shader::DisableKeyword(keyword);
}

int ReflectiveWater::StoredQuality() { return PlayerPrefs::GetInt(QualityKey, 3); }

// Changes the waters found now, even those with UseStoredQuality off. One that is enabled later
// reads the stored value in OnEnable, if it uses it.
void ReflectiveWater::SetQualityForAll(int quality) {
  for (const Ref<ReflectiveWater>& water : FindObjectsOfType<ReflectiveWater>()) water->Quality = quality;
  PlayerPrefs::SetInt(QualityKey, quality);
}

void ReflectiveWater::Awake() { depthTexturesSupported = FxGraphicsUtil::Supports(RenderTextureFormat::Depth); }

// The preferences are read only here, so a changed black reflection shows after the water is
// enabled again.
void ReflectiveWater::OnEnable() {
  Instance = Ref<ReflectiveWater>(this);
  blackReflection = PlayerPrefs::GetInt(BlackReflectionKey, 0) == 1;
  if (UseStoredQuality) Quality = StoredQuality();
}

void ReflectiveWater::Update() {
  Ref<Camera> camera = Camera::Main();
  if (!FollowCamera || !camera) return;
  const Vector3 place = GetTransform()->Position(), above = camera->GetTransform()->Position();
  // Keeps the water's own height and writes the position only if the camera has moved sideways.
  if (const Vector3 target(above.X, place.Y, above.Z); target != place) GetTransform()->SetPosition(target);
}

void ReflectiveWater::OnWillRenderObject() {
  // While a mirror view renders, each water of this class returns here, which ends the recursion.
  if (*insideReflectiveWater || !IsBeingShown(*this)) return;
  Material& material = *SurfaceMaterial(*this);
  material.SetColor(Ids::ReflectionColor, blackReflection ? Color::Black : ReflectionColor);
  // Overwrites the field itself, so ReflectionLayers() below returns 0 too and the water falls
  // back to the terrain's depth.
  if (!depthTexturesSupported) Quality = 0;
  if (Quality > 1 || Quality < 0) Camera::Current()->DepthTextureMode |= DepthTexture::Depth;
  const bool mirrors = ReflectionLayers() != 0;
  // A quality of 2 or more reaches 400 only with layers to reflect: quality 3 with HighLayers 0
  // gets 300.
  material.Shader()->MaximumLod = Quality == 0 ? 100 : Quality == 1 ? 200 : mirrors ? 400 : 300;
  if (Quality == 0) ShowTerrainDepth(material);
  // Without a reflection the texture is given up at the next draw, not only when the water is
  // disabled.
  mirrors ? RenderReflection(Camera::Current(), material) : reflection.DestroyTexture();
}

void ReflectiveWater::OnDisable() {
  reflection.DestroyAll();
  // Another water may have been enabled since; its entry must stay.
  if (*Instance == this) Instance = Ref<ReflectiveWater>();
}

void ReflectiveWater::ShowTerrainDepth(Material& material) {
  // One texture covers the 256 m that BakeTerrainDepth samples.
  material.SetFloat(Ids::TerrainScale, 1 / 256.0f);
  // Baked once and then kept, because it takes 65,536 height samples. Without an active terrain
  // the next draw tries again; a terrain that changes later is not baked anew.
  if (Ref<Terrain> terrain = Terrain::ActiveTerrain(); terrain && !terrainDepth)
    terrainDepth = BakeTerrainDepth(*terrain);
  material.SetTexture(Ids::TerrainDepth, terrainDepth);
}

// Called only if ReflectionLayers() is not 0, which means quality 2 to 4, so ReflectionSize() is
// 512 or 1024 here.
void ReflectiveWater::RenderReflection(const Ref<Camera>& viewer, Material& material) {
  const auto inside = Overriding(*insideReflectiveWater, true);
  Camera& mirror = *reflection.Prepare(*this, viewer, ReflectionSize());
  if (material.HasProperty(Ids::Reflection)) material.SetTexture(Ids::Reflection, reflection.Texture);
  // Copies from the viewer first, so that the settings below have the last word.
  PlanarReflection::CopyLens(*viewer, mirror);
  mirror.DepthTextureMode = DepthTexture::None;
  mirror.RenderingPath = CameraPath::Forward;
  mirror.CullingMask = PlanarReflection::WithoutWater(ReflectionLayers());

  const MirrorPlane plane = MirrorPlane::Of(*GetTransform(), 0);
  ReflectionPlane = plane.Equation();
  const Vector4 clipPlane = PlanarReflection::Place(mirror, *viewer, plane, false);
  // The oblique projection puts the near plane onto the water, so that things under the surface
  // don't show up in the mirror image.
  mirror.SetProjectionMatrix(PlanarReflection::Oblique(viewer->ProjectionMatrix(), clipPlane));
  PlanarReflection::RenderMirrored(mirror);
  mirror.GetTransform()->SetPosition(viewer->GetTransform()->Position());
}

// A missing material and any other tag count as Simple, the mode that needs no extra view.
int ReflectRefractWater::SupportedModeOf(const GameObject& object) {
  const Ref<Material> material = SurfaceMaterial(object);
  const std::string mode = material ? material->GetTag(Ids::ModeTag) : "";
  return mode == "Refractive"   ? WaterKeywords::Refractive
         : mode == "Reflective" ? WaterKeywords::Reflective
                                : WaterKeywords::Simple;
}

void ReflectRefractWater::UpdateCameraModes(const Camera& source, const Ref<Camera>& destination) {
  // There is no camera for a view that the current mode leaves out.
  if (!destination) return;
  PlanarReflection::CopyLens(source, *destination);
  if (source.ClearFlags != CameraClear::Skybox) return;
  const Ref<Skybox> seen = source.GetComponent<Skybox>(), mirrored = destination->GetComponent<Skybox>();
  // Expects a Skybox on the destination. It is off unless the viewer has one with a material, so
  // `seen` is not null where the next line reads it.
  mirrored->SetEnabled(seen && seen->Material);
  if (mirrored->Enabled()) mirrored->Material = seen->Material;
}

void ReflectRefractWater::Update() {
  const Ref<Material> material = SurfaceMaterial(*this);
  if (!material) return;
  const Vector4 scales = Vector4(1, 1, 0.4f, 0.45f) * material->GetFloat(Ids::WaveScale);
  const Vector4 speed = Vector4::Scale(material->GetVector(Ids::WaveSpeed), scales);
  auto way = [time = Time::TimeSinceLevelLoad() / 20.0](float rate) {
    // Drops whole turns and keeps -0.5 to 0.5, so that the offset stays precise as a float after
    // hours of play. Rate 3 after 25 s: 3 * 1.25 = 3.75 becomes -0.25.
    return static_cast<float>(std::remainder(rate * time, 1.0));
  };
  material->SetVector(Ids::WaveOffset, {way(speed.X), way(speed.Y), way(speed.Z), way(speed.W)});
  material->SetVector(Ids::WaveScales, scales);
}

void ReflectRefractWater::OnWillRenderObject() {
  if (*insideRefractiveWater || !IsBeingShown(*this)) return;
  const auto inside = Overriding(*insideRefractiveWater, true);
  const Ref<Camera> viewer = Camera::Current();
  // Must come before CreateWaterObjects, as CurrentMode() is the lesser of the supported and the
  // desired mode.
  SupportedMode = SupportedModeOf(*GetGameObject());
  const auto [mirror, below] = CreateWaterObjects(viewer);
  // Holds for both views and is put back at the end of the method, so the viewer's own image keeps
  // its lights.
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

// Refractive needs both views, Reflective only the first: desired 2 with supported 1 gives a
// mirror and a null second camera.
std::pair<Ref<Camera>, Ref<Camera>> ReflectRefractWater::CreateWaterObjects(const Ref<Camera>& viewer) {
  return {CurrentMode() >= WaterKeywords::Reflective ? reflection.Prepare(*this, viewer, TextureSize) : nullptr,
          CurrentMode() >= WaterKeywords::Refractive ? refraction.Prepare(*this, viewer, TextureSize) : nullptr};
}

void ReflectRefractWater::RenderReflection(const Camera& viewer, Camera& mirror) const {
  const Vector4 clipPlane = PlanarReflection::Place(mirror, viewer, MirrorPlane::Of(*GetTransform(), ClipPlaneOffset));
  mirror.SetProjectionMatrix(viewer.CalculateObliqueMatrix(clipPlane));
  mirror.CullingMask = PlanarReflection::WithoutWater(ReflectLayers);
  PlanarReflection::RenderMirrored(mirror);
  mirror.GetTransform()->SetPosition(viewer.GetTransform()->Position());
  SurfaceMaterial(*this)->SetTexture(Ids::Reflection, reflection.Texture);
}

void ReflectRefractWater::RenderRefraction(const Camera& viewer, Camera& below) const {
  // Set before the clip plane is computed, because that plane is expressed in this camera's space.
  below.SetWorldToCameraMatrix(viewer.WorldToCameraMatrix());
  // The view isn't mirrored. The sign -1 turns the plane round, so that the part above the water
  // is cut away.
  const Vector4 clipPlane =
      PlanarReflection::CameraSpacePlane(below, MirrorPlane::Of(*GetTransform(), ClipPlaneOffset), -1);
  below.SetProjectionMatrix(viewer.CalculateObliqueMatrix(clipPlane));
  below.CullingMask = PlanarReflection::WithoutWater(RefractLayers);
  below.GetTransform()->SetPose(viewer.GetTransform()->Position(), viewer.GetTransform()->Rotation());
  below.Render();
  SurfaceMaterial(*this)->SetTexture(Ids::Refraction, refraction.Texture);
}

void WaterDepthQuality::Start() {
  if (Material) ApplyQuality();
}

// Needs a Material; Start checks for it, other callers must do so themselves.
void WaterDepthQuality::ApplyQuality() {
  Material->Shader()->MaximumLod = Quality > 1 ? 501 : Quality == 1 ? 301 : 201;
  // Stays off afterwards, so OnCameraWillRender stops asking cameras for depth as well.
  if (!FxGraphicsUtil::Supports(RenderTextureFormat::Depth)) UseDepth = false;
  if (!UseDepth) return WaterKeywords::Choose(WaterKeywords::NoDepth, WaterKeywords::Depth);
  WaterKeywords::Choose(WaterKeywords::Depth, WaterKeywords::NoDepth);
  if (!Camera) Camera = platform::Camera::Main();
  OnCameraWillRender(Camera);
}

void WaterDepthQuality::OnCameraWillRender(const Ref<platform::Camera>& camera) const {
  if (camera && UseDepth) camera->DepthTextureMode |= DepthTexture::Depth;
}

void ReflectionSurface::SetupMirrorCamera(Camera& camera, int layers) {
  camera.CullingMask = PlanarReflection::WithoutWater(layers);
  camera.BackgroundColor = Color::Black;
  // Disabled cameras don't draw by themselves; this one renders on request.
  camera.SetEnabled(false);
}

void ReflectionSurface::SetupFlatCamera(Camera& camera) {
  camera.DepthTextureMode = DepthTexture::None;
  camera.BackgroundColor = Color::Black;
  camera.ClearFlags = CameraClear::Color;
  camera.RenderingPath = CameraPath::Forward;
}

Ref<RenderTexture> ReflectionSurface::CreateHalfSizeTexture(const Camera& camera) {
  // 1920 x 1080 becomes 960 x 540, a quarter of the pixels. A side of one pixel would become 0
  // without the lower limit.
  const FxSize size = (FxSize::OfCamera(camera) / 2).AtLeastOne();
  Ref<RenderTexture> texture = New<RenderTexture>(size.Width, size.Height, 24);
  texture->HideFlags = FxHideFlags::NotSaved;
  return texture;
}

// Switches only this pair; unlike UseMode, it leaves the refractive keyword as it is.
void ReflectionSurface::UseReflectiveKeywords() {
  WaterKeywords::Choose(WaterKeywords::Modes[WaterKeywords::Reflective], WaterKeywords::Modes[WaterKeywords::Simple]);
}
void ReflectionSurface::UseSimpleKeywords() {
  WaterKeywords::Choose(WaterKeywords::Modes[WaterKeywords::Simple], WaterKeywords::Modes[WaterKeywords::Reflective]);
}

void ReflectionSurface::Awake() {
  if (Ref<WaterDepthQuality> quality = GetComponent<WaterDepthQuality>()) TargetMaterial = quality->Material;
}

// The result is true in every case. A camera is added at its first call in a frame, later calls
// find it in the set, and LateUpdate empties the set.
bool ReflectionSurface::RenderFor(const Ref<Camera>& camera) {
  // A surface outside of the water's layer is seen by its own mirror camera.
  if (camera == MirrorCamera || !renderedThisFrame.Add(camera)) return true;
  if (!MirrorCamera) MirrorCamera = CreateMirrorCamera(*camera);
  RenderReflection(*camera, *MirrorCamera);
  return true;
}

void ReflectionSurface::OnSurfaceWillRender(const Ref<Transform>&, const Ref<Camera>& camera) {
  RenderFor(camera);
  // Runs even if nothing was rendered, so the material gets the texture on each call.
  if (MirrorCamera && TargetMaterial) TargetMaterial->SetTexture(TexturePropertyName, MirrorCamera->TargetTexture);
}

Ref<Camera> ReflectionSurface::CreateMirrorCamera(const Camera& camera) const {
  const std::string name = Name() + " mirrored for " + camera.Name();
  // An object left from before is used again, together with its texture, instead of adding a
  // second one.
  Ref<GameObject> object = GameObject::Find(name);
  if (!object) object = GameObject::Create(name);
  Ref<Camera> mirror = ComponentUtil::GetOrAdd<Camera>(object);
  mirror->ClearFlags = ReflectSkybox ? CameraClear::Skybox : CameraClear::Color;
  SetupMirrorCamera(*mirror, ReflectLayers);
  if (!mirror->TargetTexture) mirror->TargetTexture = CreateHalfSizeTexture(camera);
  return mirror;
}

void ReflectionSurface::RenderReflection(const Camera& camera, Camera& mirror) {
  // Without that property the material couldn't show the image, so the render is saved.
  if (TargetMaterial && !TargetMaterial->HasProperty(TexturePropertyName)) return;
  // Resets background and clear flags, so it has to precede the lines that choose them.
  SetupFlatCamera(mirror);
  mirror.CullingMask = PlanarReflection::WithoutWater(ReflectLayers);
  mirror.BackgroundColor = ClearColor;
  if (ReflectSkybox) mirror.ClearFlags = CameraClear::Skybox;
  if (Ref<Skybox> sky = camera.GetComponent<Skybox>(); ReflectSkybox && sky) {
    Ref<Skybox> mirrored = mirror.GetComponent<Skybox>();
    (mirrored ? mirrored : mirror.GetGameObject()->AddComponent<Skybox>())->Material = sky->Material;
  }
  LastCameraPosition = camera.GetTransform()->Position();
  const Vector4 clipPlane = PlanarReflection::Place(mirror, camera, MirrorPlane::Of(*GetTransform(), ClipPlaneOffset));
  mirror.SetProjectionMatrix(PlanarReflection::Oblique(camera.ProjectionMatrix(), clipPlane));
  PlanarReflection::RenderMirrored(mirror);
}

void WaterSurfaceDriver::CacheComponents() {
  // Only fills gaps: references that are already set win.
  if (!Reflection) Reflection = GetComponent<ReflectionSurface>();
  if (!DepthQuality) DepthQuality = GetComponent<WaterDepthQuality>();
}

void WaterSurfaceDriver::Update() {
  const Ref<Material> material = SurfaceMaterial(*this);
  if (!material) return;
  // Speed 9, scale 0.1 and 50 s give 9 * 0.25 = 2.25, which Repeat turns into 0.25. Negative ways
  // also end up between 0 and 1.
  const Vector4 way = material->GetVector(Ids::WaveSpeed) * (Time::Now() / 20 * material->GetFloat(Ids::WaveScale));
  material->SetVector(Ids::WaveOffset, {Mathf::Repeat(way.X, 1), Mathf::Repeat(way.Y, 1), Mathf::Repeat(way.Z, 1),
                                        Mathf::Repeat(way.W, 1)});
}

void WaterSurfaceDriver::OnWillRenderObject() {
  if (Reflection) Reflection->OnSurfaceWillRender(GetTransform(), Camera::Current());
  if (DepthQuality) DepthQuality->OnCameraWillRender(Camera::Current());
}

// Looks for the component until it is found, and sends the direction every frame, so a moving sun
// works.
void WaterSunDirection::Update() {
  if (!QualityComponent) QualityComponent = GetComponent<WaterDepthQuality>();
  if (Sun && QualityComponent && QualityComponent->Material)
    QualityComponent->Material->SetVector(Ids::SunDirection, Sun->Forward());
}

// Writes into the mesh itself, so everything that shows this mesh gets the old shape back.
void MeshSnapshot::Restore() const {
  Mesh->SetVertices(Vertices);
  Mesh->SetNormals(Normals);
}

}  // namespace game
