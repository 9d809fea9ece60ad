/*
 * Assembles the objects that leave, receive and show decals, and draws their textures in code.
 * Hulls get limits and the mark icon, turrets get the settings for shot holes, and scenery boxes
 * get a look, a collider and a receiver. The surface kind links them: a box stores it in its
 * material, and the turret's settings choose the atlas tile for it. The drawing functions return
 * the colour for one point of a texture, with x and y from 0 to 1.
 */
#include "render/decals/decal_prefabs.h"

#include "audio/players/sound_prefabs.h"
#include "content/pictures/game_sprites.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/shader.h"
#include "platform/physics/collider.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "render/decals/decal_context.h"
#include "render/decals/decal_settings.h"
#include "render/decals/impact_mark.h"
#include "render/materials/drawn_texture.h"
#include "services/math/game_layers.h"
#include "ui/looks/ui_surface.h"

namespace game {

// AddBoxLook writes the surface kind into the last property, so the name must stay the one that
// MeshDataCache defines.
const std::string DecalPrefabs::SceneryShader =
    Shader::Define({.Name = "Scenery",
                    .Properties = {{"_Color", PropertyKind::Color, Color::Gray},
                                   {"_MainTex", PropertyKind::Texture},
                                   {MeshDataCache::ValueProperty, PropertyKind::Float}}});

namespace {

// The queue starts at the same number from which the decal lists count up.
const std::string DecalShader = Shader::Define({.Name = "Decal",
                                                .Queue = DecalObjectList::FirstQueue,
                                                .Tags = {{"Alpha", "End"}},
                                                .Properties = {{"_MainTex", PropertyKind::Texture}}});

/// Creates a box whose faces have their own corners, for their normals. One texture covers one metre.
Ref<Mesh> FacetedBox(const Vector3& size) {
  DecalMeshBuilder box;
  for (const Vector3& normal :
       {Vector3::Right, Vector3::Left, Vector3::Up, Vector3::Down, Vector3::Forward, Vector3::Back}) {
    // Rotating the components of an axis gives another axis, so u is perpendicular to the normal
    // and v to both. Right (1, 0, 0) gives u = (0, 0, 1) and v = (0, -1, 0).
    const Vector3 u(normal.Y, normal.Z, normal.X), v = Vector3::Cross(normal, u);
    const int first = static_cast<int>(box.Vertices.size());
    for (const Vector3& corner : {-u - v, u - v, u + v, v - u}) {
      // The normal plus a corner has 1 or -1 in each component. For size (2, 4, 6), the right
      // face's first corner (1, 1, -1) becomes (1, 2, -3).
      const Vector3 place = Vector3::Scale(normal + corner, size / 2);
      box.AppendVertex({place, normal});
      box.AddUv({Vector3::Dot(place, u), Vector3::Dot(place, v)});
    }
    // This corner order makes the cross product of the edges point outwards, along the normal.
    // Another order would turn the face inside out.
    box.AddTriangle(first, first + 1, first + 2);
    box.AddTriangle(first, first + 2, first + 3);
  }
  Ref<Mesh> mesh = New<Mesh>();
  box.ToMesh(*mesh, false);
  return mesh;
}

/// A position in a tile, relative to its middle. The decal ends at distance 1.
struct TilePlace {
  float Distance, Angle;
  TilePlace(float x, float y) {
    // Must match the margin in DecalUvMapper::MapUvs, or the picture would not end where the
    // clipped mesh does. The middle of a tile's edge is at distance 1.1.
    constexpr float margin = 1.1f;
    const Vector2 way = (Vector2(x, y) * 2 - Vector2::One) * margin;
    Distance = way.Magnitude();
    Angle = std::atan2(way.Y, way.X);
  }
  float Ragged(float depth) const {  // returns an irregular edge
    // The angle jumps by a full turn at one side. Whole multiples of it keep the sines continuous
    // there, so the edge shows no seam.
    return 1 + depth * (std::sin(3 * Angle + 1) + std::sin(7 * Angle) * 0.7f + std::sin(13 * Angle + 2) * 0.5f);
  }
};

/// Draws the tiles of a shot: on soft ground at the left, on stone at the right.
Color ShotAt(float x, float y) {
  const bool isStone = x > 0.5f;
  // Stretches each half of the texture to a full tile: x = 0.75 becomes 0.5, the middle of the
  // stone tile.
  const TilePlace place(isStone ? 2 * x - 1 : 2 * x, y);
  const float from = place.Distance * place.Ragged(0.12f);
  // Full strength up to 0.45, then a fade that ends at 0.85, since (0.85 - 0.45) * 2.5 = 1.
  if (!isStone) return {0.13f, 0.1f, 0.07f, 0.85f * Mathf::Clamp01((0.85f - from) * 2.5f)};
  if (from < 0.3f) return {0.05f, 0.05f, 0.05f};
  if (from < 0.5f) return {0.72f, 0.7f, 0.66f};  // the broken edge
  // There are five cracks, as 2.5 turns of the sine cross zero five times. The absolute value
  // hides the change of sign where the angle jumps. Dividing by the distance keeps the cracks
  // about equally wide along their length; the returns above rule out a distance near zero.
  const bool isCrack = std::fabs(std::sin(2.5f * place.Angle + 0.6f)) < 0.07f / from;
  return {0.12f, 0.11f, 0.1f, isCrack && from < 0.85f ? 0.8f : 0.45f * Mathf::Clamp01((0.9f - from) * 2)};
}

/// Draws a ring with a cross, like paint from a spray can.
Color SprayAt(float x, float y) {
  const TilePlace place(x, y);
  // The ring lies around 0.7. Its paint is full within 0.065 of that line and ends at 0.195,
  // because of the 1.5 below.
  const float ring = std::fabs(place.Distance * place.Ragged(0.015f) - 0.7f) / 0.13f;
  // The sine is zero along the tile's axes, which puts the arms there. Times the distance, it
  // grows with the distance from the arm, so the arms do not widen outwards.
  const float cross = std::fabs(std::sin(2 * place.Angle)) * place.Distance / 0.2f;
  const float paint = std::max(1.5f - ring, place.Distance < 0.5f ? 1.5f - cross : 0);
  return {1, 1, 1, 0.9f * Mathf::Clamp01(paint)};
}

Ref<DecalSettings> AddDecal(GameObject& object, float halfWidth, float lifetime, const Ref<Texture2D>& look) {
  Ref<DecalSettings> decal = object.AddComponent<DecalSettings>();
  decal->Material = New<Material>(Shader::Find(DecalShader));
  decal->Material->SetMainTexture(look);
  decal->Tint = Color::White;
  decal->BaseSize = halfWidth;
  decal->Lifetime = lifetime;
  return decal;
}

/// Turns its object towards the main camera, even if the vehicle with the object turns.
class FacesCamera : public Behaviour {
 public:
  FIELDS(Behaviour)
  void LateUpdate() override {
    // Sets the world rotation again in each frame, after the normal updates, because the object
    // inherits its parent's turns. Without a main camera, it keeps its rotation.
    if (const Ref<Camera> camera = Camera::Main()) GetTransform()->SetRotation(camera->GetTransform()->Rotation());
  }
};

Ref<GameObject> MarkIcon() {
  return GameObject::Prefab("MarkIcon", [](GameObject& object) {
    // Added to the parent of the canvas. Next to the canvas, it would stretch the canvas over the screen.
    object.AddComponent<CanvasScalerBootstrap>()->Registry = GameSprites::Registry();
    Ref<GameObject> sign = object.Child("Sign");
    sign->AddComponent<Canvas>()->RenderMode = RenderMode::WorldSpace;
    sign->GetTransform()->SetLocalScale(Vector3::One / 100);  // makes the canvas one metre wide, not a hundred
    sign->AddComponent<FacesCamera>();
    auto addFrame = [&](const char* name, const Color& color) {
      return sign->Child(name, [&](GameObject& frame) {
        // 100 + 4 * 6 = 124, so the plate reaches 12 units beyond a 100-unit icon on each side.
        constexpr float border = 6, size = 100 + 4 * border;
        const Ref<Image> plate = frame.AddComponent<Image>();
        plate->SetColor(UiSurface::Shade);
        plate->GetRectTransform()->SetSizeDelta({size, size});
        UiSurface::Frame(frame, color, border);
        frame.SetActive(false);
      });
    };
    Ref<MarkMarker> marker = object.AddComponent<MarkMarker>();
    marker->Frame1 = addFrame("Frame1", UiSurface::Text);
    marker->Frame2 = addFrame("Frame2", UiSurface::Main);
    marker->Frame3 = addFrame("Frame3", UiSurface::Gems);
    // Added after the frames, since later children of a canvas are drawn over earlier ones.
    sign->Child("Icon", [&](GameObject& icon) {
      icon.AddComponent<Image>();
      marker->Icon = icon.AddComponent<SpriteByKeyImage>();
    });
  });
}

Ref<GameObject> MarkSpray() {
  return GameObject::Prefab(
      "MarkSpray", [](GameObject& object) { AddSound(object, {"MarkSpray", 0.7f, GameMixers::Get().BattleSounds}); });
}

// The variable exists for its initialiser, which registers the maker during static initialisation.
// The mark itself is built when the maker is called.
const bool isKnownToBundles =
    (AssetBundle::RegisterMaker("ImpactMark", [](auto&) { return DecalPrefabs::ImpactMark(); }), true);

}  // namespace

void DecalPrefabs::AddToHull(GameObject& hull) {
  hull.AddComponent<DecalLimits>();
  Ref<MarkOwnerSettings> marks = hull.AddComponent<MarkOwnerSettings>();
  // Needs the marker on the prefab's root object, which is where MarkIcon puts it.
  marks->EffectPrefab = MarkIcon()->GetComponent<MarkMarker>();
  marks->EffectParent = hull.Child("Mark icon place");
  // At the vehicle's side, so that it does not cover the target.
  marks->EffectParent->GetTransform()->SetLocalPosition({-2.8f, 1.6f, 0});
}

void DecalPrefabs::AddToTurret(GameObject& turret) {
  // A hole is 1 metre wide and lasts 20 seconds before scaling. The texture holds two tiles of 64
  // by 64.
  Ref<DecalSettings> hole = AddDecal(turret, 0.5f, 20, DrawnTexture(128, 64, &ShotAt));
  hole->MaxDistance = 300;
  hole->AtlasColumns = 2;
  // Must agree with ShotAt, which draws stone in the right half, tile 1.
  hole->SurfaceTiles[Stone] = 1;
}

Ref<MeshRenderer> DecalPrefabs::AddBoxLook(GameObject& object, const Vector3& size, SurfaceKind kind) {
  Ref<Material> material = New<Material>(Shader::Find(SceneryShader));
  material->SetInt(MeshDataCache::ValueProperty, kind);
  object.AddComponent<MeshFilter>()->SetSharedMesh(FacetedBox(size));
  Ref<MeshRenderer> renderer = object.AddComponent<MeshRenderer>();
  renderer->SetSharedMaterial(material);
  return renderer;
}

void DecalPrefabs::AddSceneryBox(GameObject& object, const Vector3& size, SurfaceKind kind) {
  // The decal ray tests the surfaces mask, so a box on another layer would not be found.
  object.Layer = ObjectLayers::Surfaces;
  Ref<MeshRenderer> look = AddBoxLook(object, size, kind);
  // AddBoxLook must run first, as it adds the mesh filter that is read here. Sharing the mesh
  // makes shots hit exactly what is visible.
  object.AddComponent<MeshCollider>()->SharedMesh = object.GetComponent<MeshFilter>()->SharedMesh();
  object.AddComponent<DecalReceiver>()->Renderer = look;
}

Ref<GameObject> DecalPrefabs::ImpactMark() {
  return GameObject::Prefab("ImpactMark", [](GameObject& mark) {
    // With a half width of 1.5, a mark is 3 metres wide. It lasts 120 seconds before scaling.
    AddDecal(mark, 1.5f, 120, DrawnTexture(128, 128, &SprayAt));
    mark.AddComponent<RandomColorList>()->Colors = {
        {0.95f, 0.92f, 0.85f}, {1, 0.78f, 0.2f}, {0.95f, 0.35f, 0.25f}, {0.35f, 0.75f, 1}, {0.5f, 0.9f, 0.4f}};
    mark.AddComponent<MarkSound>()->Source = MarkSpray()->GetComponent<AudioSource>();
  });
}

}  // namespace game
