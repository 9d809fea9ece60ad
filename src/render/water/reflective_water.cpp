/*
 * Renders a water surface whose detail depends on Quality, with a planar reflection for each
 * camera that draws it. OnWillRenderObject does the work per camera: it selects the shader's level
 * of detail, supplies the terrain depth at quality 0, and calls RenderReflection if there are
 * layers to mirror. The settings come from the stored preferences when the component is enabled.
 * OnDisable releases the reflection's texture and cameras.
 */
#include "render/water/reflective_water.h"

#include "platform/machine/preferences.h"
#include "platform/physics/terrain.h"
#include "render/water/water_material.h"

namespace game {
namespace {

using Ids = WaterShaderIds;

PerRun<bool> isMirroring = false;  // prevents water in a mirror from reflecting again

/// Stores the depth of the terrain from -128 m to 128 m around the origin. The alpha is full from 8 m below level 0.
Ref<Texture2D> BakeTerrainDepth(const Terrain& terrain) {
  constexpr int side = 256;
  // Spreads the texels so that the outer ones lie almost on the borders: texel 0 is at -128 m and
  // texel 255 at about 127.996 m.
  auto world = [](int texel) { return texel * (side + 1.0f) / side - side / 2; };
  const float base = terrain.GetTransform()->Position().Y;
  std::vector<Color32> pixels(side * side);
  for (int i = 0; Color32 & pixel : pixels) {
    const float height = terrain.SampleHeight({world(i % side), 0, world(i / side)}) + base;
    // A ground height of -2 m gives 0.25 and is stored as 64; ground at or above level 0 gives 0.
    pixel.A = static_cast<std::uint8_t>(Mathf::RoundToInt(Mathf::Clamp01(-height * 0.125f) * 255));
    ++i;
  }
  Ref<Texture2D> texture = New<Texture2D>(side, side, TextureFormat::Alpha8, false);
  texture->SetPixels32(pixels);
  texture->WrapMode = WrapMode::Clamp;
  texture->Apply();
  return texture;
}

}  // namespace

int ReflectiveWater::StoredQuality() { return PlayerPrefs::GetInt(QualityKey, 3); }

void ReflectiveWater::SetQualityForAll(int quality) {
  for (const Ref<ReflectiveWater>& water : FindObjectsOfType<ReflectiveWater>()) water->Quality = quality;
  // Water that is enabled later takes this value if its UseStoredQuality is set.
  PlayerPrefs::SetInt(QualityKey, quality);
}

void ReflectiveWater::Awake() { depthTexturesSupported = FxGraphicsUtil::Supports(RenderTextureFormat::Depth); }

void ReflectiveWater::OnEnable() {
  Instance = Ref<ReflectiveWater>(this);
  blackReflection = PlayerPrefs::GetInt(BlackReflectionKey, 0) == 1;
  if (UseStoredQuality) Quality = StoredQuality();
}

void ReflectiveWater::Update() {
  Ref<Camera> camera = Camera::Main();
  if (!FollowCamera || !camera) return;
  const Vector3 place = GetTransform()->Position(), above = camera->GetTransform()->Position();
  // Follows the camera horizontally and keeps its own height; the position is written only if it
  // has changed.
  if (const Vector3 target(above.X, place.Y, above.Z); target != place) GetTransform()->SetPosition(target);
}

void ReflectiveWater::OnWillRenderObject() {
  if (*isMirroring || !WaterMaterial::IsBeingShown(*this)) return;
  Material& material = *WaterMaterial::Of(*this);
  material.SetColor(Ids::ReflectionColor, blackReflection ? Color::Black : ReflectionColor);
  // Overwrites the field itself, and does so before the quality is used below.
  if (!depthTexturesSupported) Quality = 0;
  if (Quality > 1 || Quality < 0) Camera::Current()->DepthTextureMode |= DepthTexture::Depth;
  const bool mirrors = ReflectionLayers() != 0;
  // A negative quality counts as the highest, as in the test above: it gives 400 with a reflection
  // and 300 without.
  material.Shader()->MaximumLod = Quality == 0 ? 100 : Quality == 1 ? 200 : mirrors ? 400 : 300;
  if (Quality == 0) ShowTerrainDepth(material);
  // With nothing to mirror, the texture is freed but the hidden cameras stay. Prepare makes a new
  // texture when one is needed again.
  mirrors ? RenderReflection(Camera::Current(), material) : reflection.DestroyTexture();
}

void ReflectiveWater::OnDisable() {
  reflection.DestroyAll();
  // If another water was enabled later, Instance refers to that one and must be kept.
  if (*Instance == this) Instance = Ref<ReflectiveWater>();
}

void ReflectiveWater::ShowTerrainDepth(Material& material) {
  material.SetFloat(Ids::TerrainScale, 1 / 256.0f);
  // Sampling 65536 heights is slow, so the texture is baked once and reused while it exists. Later
  // changes of the terrain do not appear in it.
  if (Ref<Terrain> terrain = Terrain::ActiveTerrain(); terrain && !terrainDepth)
    terrainDepth = BakeTerrainDepth(*terrain);
  material.SetTexture(Ids::TerrainDepth, terrainDepth);
}

void ReflectiveWater::RenderReflection(const Ref<Camera>& viewer, Material& material) {
  // Stays set until the end of the method, so the render call below cannot start another
  // reflection through OnWillRenderObject.
  const auto inside = Overriding(*isMirroring, true);
  Camera& mirror = *reflection.Prepare(*this, viewer, ReflectionSize());
  // Has to follow Prepare, which may have replaced the texture.
  if (material.HasProperty(Ids::Reflection)) material.SetTexture(Ids::Reflection, reflection.Texture);
  PlanarReflection::CopyLens(*viewer, mirror);
  mirror.DepthTextureMode = DepthTexture::None;
  mirror.RenderingPath = CameraPath::Forward;
  // Removes bit 4 from the mask, so layers 3 and 4 together (24) leave layer 3 alone (8).
  mirror.CullingMask = PlanarReflection::WithoutWater(ReflectionLayers());

  const MirrorPlane plane = MirrorPlane::Of(*GetTransform(), 0);
  ReflectionPlane = plane.Equation();
  const Vector4 clipPlane = PlanarReflection::Place(mirror, *viewer, plane, false);
  // Starts from the viewer's projection, so the image fits its view, and cuts off what lies below
  // the water, which would otherwise cover the reflection.
  mirror.SetProjectionMatrix(PlanarReflection::Oblique(viewer->ProjectionMatrix(), clipPlane));
  PlanarReflection::RenderMirrored(mirror);
  mirror.GetTransform()->SetPosition(viewer->GetTransform()->Position());
}

}  // namespace game
