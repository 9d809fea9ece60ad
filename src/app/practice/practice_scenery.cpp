/*
 * Builds the parts of the practice map that are there to be looked at, as children of the map
 * object. DressPracticeMap sets up the one lightmap and then adds the sea, grass, rubble, a poster
 * and two lamps. Walls, grass and rubble all refer to that lightmap by the same index. AddSheet
 * makes the flat meshes of sea and grass, and DecalPrefabs makes the boxes of the rest.
 */
#include "app/practice/practice_scenery.h"

#include "model/vehicle/model_parts.h"
#include "platform/graphics/light.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/render_settings.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/texture.h"
#include "render/decals/decal_prefabs.h"
#include "render/lighting/light_flicker.h"
#include "render/scenery/detail_scatter.h"
#include "render/scenery/mesh_combiner.h"
#include "render/scenery/render_markers.h"
#include "render/water/water.h"

namespace game {
namespace {

// The map is centred on the origin and reaches from -100 to 100. Both the places of the grass
// chunks and their lightmap coordinates are derived from this width.
constexpr float MapWidth = 200;  // metres
constexpr int Lightmap = 0;      // the only one

const std::string SeaShader = Shader::Define({.Name = "Sea", .Properties = {{"_Reflection", PropertyKind::Texture}}});
const std::string GrassShader = Shader::Define({.Name = "Grass", .Properties = {{"_Lightmap", PropertyKind::Texture}}});

void BakeLight(const std::vector<Ref<GameObject>>& walls) {
  LightmapSettings::SetLightmaps({{.Color = New<Texture2D>(16, 16)}});
  // Each wall must have a renderer on itself or on a child, because the result is used without a
  // check.
  for (const Ref<GameObject>& wall : walls) wall->GetComponentInChildren<Renderer>(true)->LightmapIndex = Lightmap;
}

/// A rectangle from a corner along two sides.
void AddSheet(GameObject& object, const std::string& shader, const Vector3& corner, const Vector3& u,
              const Vector3& v) {
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices({corner, corner + v, corner + u + v, corner + u});
  // The sheet faces along v × u, and the triangles below wind the same way. For the sea, u points
  // along X and v along Z, which gives a normal straight up. Swapping the two sides would turn the
  // sheet over.
  mesh->SetNormals(std::vector(4, Vector3::Cross(v, u).Normalized()));
  mesh->SetUv({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
  mesh->SetTriangles({0, 1, 2, 0, 2, 3});
  object.AddComponent<MeshFilter>()->SetSharedMesh(mesh);
  object.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(shader)));
}

void BuildSea(GameObject& sea) {
  sea.Layer = PlanarReflection::WaterLayer;
  sea.GetTransform()->SetLocalPosition({0, -2, 0});
  // 1000 m on each side and centred, so the water reaches 400 m beyond the map in each direction.
  AddSheet(sea, SeaShader, {-500, 0, -500}, {1000, 0, 0}, {0, 0, 1000});
  sea.AddComponent<ReflectiveWater>();
}

/// Tufts in rows, which a wave bends so that they do not show as rows.
ScatterChunk GrassAround(const Vector3& centre, float width) {
  constexpr int perSide = 4;
  ScatterChunk chunk{.Position = centre, .LightmapIndex = Lightmap};
  for (int i = 0; i < perSide * perSide; ++i) {
    // The wave shifts a tuft by at most 0.4 of a cell from its middle, so it stays within its own
    // cell and chunk. Tuft 0 lands at (0.5, 0.9), measured in cells.
    const Vector2 cell(i % perSide + 0.5f + 0.4f * std::sin(7.0f * i), i / perSide + 0.5f + 0.4f * std::cos(3.0f * i));
    // The place is relative to the chunk, while the lightmap needs the position on the map. In the
    // chunk at (-75, -75), tuft 0 has the place (-18.75, -13.75) and the world position (-93.75,
    // -88.75). Divided by 200 and moved by a half, this gives (0.031, 0.056) in the lightmap.
    const Vector3 place = Vector3(cell.X / perSide - 0.5f, 0, cell.Y / perSide - 0.5f) * width, world = centre + place;
    chunk.Items.push_back({place, Vector2(world.X, world.Z) / MapWidth + Vector2(0.5f, 0.5f)});
  }
  return chunk;
}

void BuildGrass(GameObject& grass) {
  constexpr float chunkWidth = 50;
  Ref<GameObject> tuft = GameObject::Prefab("Tuft", [](GameObject& object) {
    AddSheet(object, GrassShader, {-0.3f, 0, 0}, {0.6f, 0, 0}, {0, 0.4f, 0});
  });
  grass.AddComponent<ScatterColorSet>()->Colors = {{0.35f, 0.5f, 0.2f}, {0.55f, 0.55f, 0.25f}};
  DetailScatter& scatter = *grass.AddComponent<DetailScatter>();
  scatter.Prototypes = {{tuft, 0.7f, 1.4f}};
  // The centres lie at -75, -25, 25 and 75 along both axes, so 16 chunks of 16 tufts cover the map
  // without overlapping.
  for (float x = (chunkWidth - MapWidth) / 2; x < MapWidth / 2; x += chunkWidth) {
    for (float z = (chunkWidth - MapWidth) / 2; z < MapWidth / 2; z += chunkWidth)
      scatter.Chunks.push_back(GrassAround({x, 0, z}, chunkWidth));
  }
}

/// A heap in each corner; each becomes one draw.
void BuildRubble(GameObject& rubble) {
  rubble.AddComponent<MeshCombiner>();
  Ref<Material> stone;
  for (const Vector3& heap : {Vector3(-97, 0, -97), Vector3(-97, 0, 97), Vector3(97, 0, -97), Vector3(97, 0, 97)}) {
    for (const Vector3& place : {Vector3(-0.6f, 0.15f, 0), Vector3(0.5f, 0.15f, 0.4f), Vector3(0, 0.15f, -0.7f)}) {
      rubble.Child("Stone", [&](GameObject& object) {
        object.GetTransform()->SetLocalPosition(heap + place);
        Ref<MeshRenderer> look = DecalPrefabs::AddBoxLook(object, {0.7f, 0.3f, 0.5f}, DecalPrefabs::Stone);
        // The twelve stones take the material of the first one and the same lightmap, because
        // meshes that differ in these cannot go into one draw.
        if (!stone) stone = look->SharedMaterial();
        look->SetSharedMaterial(stone);
        look->LightmapIndex = Lightmap;
      });
    }
  }
}

/// It and its shadow are there for players who want decoration.
void BuildPoster(GameObject& poster) {
  poster.GetTransform()->SetLocalPosition({-40, 1.5f, 1.05f});
  Ref<ShadowCasterPair> pair = poster.AddComponent<ShadowCasterPair>();
  pair->Renderer = DecalPrefabs::AddBoxLook(poster, {2, 1.5f, 0.02f}, DecalPrefabs::Stone);
  pair->ShadowObject = poster
                           .Child("Shadow",
                                  [](GameObject& shadow) {
                                    // Half as thick as the poster and at the same centre, so it
                                    // stays hidden inside it.
                                    DecalPrefabs::AddBoxLook(shadow, {2, 1.5f, 0.01f}, DecalPrefabs::Stone);
                                  })
                           ->GetTransform();
}

/// It shines for players who want decoration.
void AddLamp(GameObject& map, const Vector3& place) {
  map.Child("Lamp", [&](GameObject& lamp) {
    lamp.GetTransform()->SetLocalPosition(place);
    DecalPrefabs::AddBoxLook(lamp, {0.3f, 0.3f, 0.3f}, DecalPrefabs::Stone);
    Ref<Light> light = lamp.AddComponent<Light>();
    lamp.AddComponent<LightFlicker>();
    lamp.AddComponent<RenderMarker>()->Target = light;
  });
}

}  // namespace

void DressPracticeMap(GameObject& map, const std::vector<Ref<GameObject>>& walls) {
  BakeLight(walls);
  map.Child("Sea", BuildSea);
  map.Child("Grass", BuildGrass);
  map.Child("Rubble", BuildRubble);
  map.Child("Posters", [](GameObject& posters) {
    // Sits on the parent, so one component stands for whatever posters hang below it.
    posters.AddComponent<OptionalSceneObject>();
    posters.Child("Poster", BuildPoster);
  });
  map.AddComponent<RenderMarkerSettings>();
  for (float x : {-40.0f, 40.0f}) AddLamp(map, {x, 3.15f, 0});
}

}  // namespace game
