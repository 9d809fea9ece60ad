#include "render/decals/decal_prefabs.h"

#include "audio/sound_prefabs.h"
#include "content/pictures/game_sprites.h"
#include "platform/graphics/shader.h"
#include "platform/physics/collider.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "render/decals/decal_context.h"
#include "render/decals/decal_settings.h"
#include "render/decals/impact_mark.h"
#include "services/math/game_layers.h"

namespace game {

const std::string DecalPrefabs::SceneryShader =
    Shader::Define({.Name = "Scenery",
                    .Properties = {{"_Color", PropertyKind::Color, Color::Gray},
                                   {"_MainTex", PropertyKind::Texture},
                                   {MeshDataCache::ValueProperty, PropertyKind::Float}}});

namespace {

const std::string DecalShader = Shader::Define(
    {.Name = "Decal", .Queue = DecalObjectList::FirstQueue, .Properties = {{"_MainTex", PropertyKind::Texture}}});

/// Each face has corners of its own, for their normals. Textures are laid in metres.
Ref<Mesh> FacetedBox(const Vector3& size) {
  DecalMeshBuilder box;
  for (const Vector3& normal :
       {Vector3::Right, Vector3::Left, Vector3::Up, Vector3::Down, Vector3::Forward, Vector3::Back}) {
    const Vector3 u(normal.Y, normal.Z, normal.X), v = Vector3::Cross(normal, u);
    const int first = static_cast<int>(box.Vertices.size());
    for (const Vector3& corner : {-u - v, u - v, u + v, v - u}) {
      const Vector3 place = Vector3::Scale(normal + corner, size / 2);
      box.AppendVertex({place, normal});
      box.AddUv({Vector3::Dot(place, u), Vector3::Dot(place, v)});
    }
    box.AddTriangle(first, first + 1, first + 2);
    box.AddTriangle(first, first + 2, first + 3);
  }
  Ref<Mesh> mesh = New<Mesh>();
  box.ToMesh(*mesh, false);
  return mesh;
}

Ref<DecalSettings> AddDecal(GameObject& object, float halfWidth, float lifetime) {
  Ref<DecalSettings> decal = object.AddComponent<DecalSettings>();
  decal->Material = New<Material>(Shader::Find(DecalShader));
  decal->BaseSize = halfWidth;
  decal->Lifetime = lifetime;
  return decal;
}

Ref<GameObject> MarkIcon() {
  return GameObject::Prefab("MarkIcon", [](GameObject& object) {
    // Above the canvas, which it would otherwise spread over the screen.
    object.AddComponent<CanvasScalerBootstrap>()->Registry = GameSprites::Registry();
    Ref<GameObject> sign = object.Child("Sign");
    sign->AddComponent<Canvas>()->RenderMode = RenderMode::WorldSpace;
    sign->GetTransform()->SetLocalScale(Vector3::One / 100);  // one metre, not a hundred
    auto addFrame = [&](const char* name) {
      return sign->Child(name, [](GameObject& frame) {
        frame.AddComponent<Image>();
        frame.SetActive(false);
      });
    };
    Ref<MarkMarker> marker = object.AddComponent<MarkMarker>();
    marker->Frame1 = addFrame("Frame1");
    marker->Frame2 = addFrame("Frame2");
    marker->Frame3 = addFrame("Frame3");
    sign->Child("Icon", [&](GameObject& icon) {
      icon.AddComponent<Image>();
      marker->Icon = icon.AddComponent<SpriteByKeyImage>();
    });
  });
}

Ref<GameObject> MarkSpray() {
  return GameObject::Prefab("MarkSpray", [](GameObject& object) {
    AddSound(object, {"MarkSpray", 0.7f, GameMixers::Get().BattleSounds});
  });
}

const bool isKnownToBundles =
    (AssetBundle::RegisterMaker("ImpactMark", [](auto&) { return DecalPrefabs::ImpactMark(); }), true);

}  // namespace

void DecalPrefabs::AddToHull(GameObject& hull) {
  hull.AddComponent<DecalLimits>();
  Ref<MarkOwnerSettings> marks = hull.AddComponent<MarkOwnerSettings>();
  marks->EffectPrefab = MarkIcon()->GetComponent<MarkMarker>();
  marks->EffectParent = hull.Child("Mark icon place");
  marks->EffectParent->GetTransform()->SetLocalPosition({0, 3.5f, 0});
}

void DecalPrefabs::AddToTurret(GameObject& turret) {
  Ref<DecalSettings> hole = AddDecal(turret, 0.5f, 20);
  hole->MaxDistance = 300;
  hole->AtlasColumns = 2;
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
  object.Layer = ObjectLayers::Surfaces;
  Ref<MeshRenderer> look = AddBoxLook(object, size, kind);
  object.AddComponent<MeshCollider>()->SharedMesh = object.GetComponent<MeshFilter>()->SharedMesh();
  object.AddComponent<DecalReceiver>()->Renderer = look;
}

Ref<GameObject> DecalPrefabs::ImpactMark() {
  return GameObject::Prefab("ImpactMark", [](GameObject& mark) {
    AddDecal(mark, 1.5f, 120)->Tint = Color::White;
    mark.AddComponent<MarkSound>()->Source = MarkSpray()->GetComponent<AudioSource>();
  });
}

}  // namespace game
