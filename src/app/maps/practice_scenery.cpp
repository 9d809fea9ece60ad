#include "app/maps/practice_scenery.h"

#include "framework/scene/entity_behaviour.h"
#include "model/options/game_settings.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/light.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/render_settings.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/texture.h"
#include "platform/physics/collider.h"
#include "render/decals/decal_prefabs.h"
#include "render/decals/decal_projector.h"
#include "render/decals/mesh_data_cache.h"
#include "render/lighting/light_flicker.h"
#include "render/scenery/detail_scatter.h"
#include "render/scenery/mesh_combiner.h"
#include "render/scenery/render_markers.h"
#include "render/scenery/surface_texture.h"
#include "render/water/reflective_water.h"
#include "services/math/game_layers.h"

namespace game {
namespace {

constexpr float MapWidth = 200;  // metres
constexpr int Lightmap = 0;      // index of the only lightmap

const std::string SeaShader =
    Shader::Define({.Name = "Sea",
                    .Properties = {{"_Reflection", PropertyKind::Texture},
                                   {"_Color", PropertyKind::Color, Color(0.34f, 0.5f, 0.6f)}}});
const std::string GrassShader = Shader::Define({.Name = "Grass", .Properties = {{"_Lightmap", PropertyKind::Texture}}});

// The colours are in the meshes. The high queue numbers draw road and hills late, because other objects can hide them.
const std::string RoadShader = Shader::Define({.Name = "Road", .Queue = 2010});
const std::string HillShader = Shader::Define({.Name = "Hills", .Queue = 2020});

/// Gives the surfaces a common texture, which repeats after `width` metres. `color` is used until the texture is
/// loaded.
void AddTexture(GameObject& map, const char* path, float width, const Color& color,
                const std::vector<Ref<GameObject>>& surfaces) {
  map.Child("Texture", [&](GameObject& object) {
    object.AddComponent<EntityBehaviour>()->EnableScoped = true;
    const Ref<SurfaceTexture> texture = object.AddComponent<SurfaceTexture>();
    texture->Path = path;
    texture->Material = surfaces.front()->GetComponentInChildren<Renderer>(true)->SharedMaterial();
    texture->Material->SetColor(Color::White);
    const Ref<Texture2D> plain = New<Texture2D>(1, 1);
    plain->SetPixel(0, 0, color);
    plain->Apply();
    texture->Material->SetMainTexture(plain);
    texture->Material->SetMainTextureScale(Vector2::One / width);
    for (const Ref<GameObject>& surface : surfaces)
      surface->GetComponentInChildren<Renderer>(true)->SetSharedMaterial(texture->Material);
  });
}

/// Builds a mesh from rows of vertices, with quads between neighbouring rows.
class RowMesh {
 public:
  explicit RowMesh(int perRow) : perRow(perRow) {}
  void Add(const Vector3& place, const Color& color) {
    const int index = static_cast<int>(vertices.size());
    vertices.push_back(place);
    colors.push_back(color);
    if (index < perRow || index % perRow == 0) return;
    const int below = index - perRow;
    triangles.insert(triangles.end(), {below - 1, below, index, below - 1, index, index - 1});
  }
  void Show(GameObject& object, const std::string& shader) const {
    Ref<Mesh> mesh = New<Mesh>();
    mesh->SetVertices(vertices);
    mesh->SetColors(colors);
    mesh->SetTriangles(triangles);
    object.AddComponent<MeshFilter>()->SetSharedMesh(mesh);
    object.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(shader)));
  }

 private:
  int perRow;
  std::vector<Vector3> vertices;
  std::vector<Color> colors;
  std::vector<int> triangles;
};

/// The road winds between the walls, from the place of one side to the place of the other.
constexpr float RoadWidth = 6.4f, RoadBend = 60, RoadSwing = 30;  // metres
float RoadTurn(float z) { return std::clamp(z / RoadBend, -1.0f, 1.0f) * Mathf::Pi / 2; }
float RoadAt(float z) { return RoadSwing * std::sin(RoadTurn(z)); }

void BuildRoad(GameObject& road) {
  constexpr float step = 4;  // metres
  constexpr Color earth{0.58f, 0.53f, 0.41f}, edge{0.58f, 0.53f, 0.41f, 0};
  RowMesh mesh(4);
  for (float z = -MapWidth / 2; z <= MapWidth / 2; z += step) {
    const float slope = RoadSwing * std::cos(RoadTurn(z)) * Mathf::Pi / 2 / RoadBend;
    const Vector3 middle(RoadAt(z), 0, z), side = Vector3(1, 0, -slope).Normalized();
    const float firm = RoadWidth / 2, end = firm + 1 + 0.4f * std::sin(z);
    for (auto [distance, color] : {std::pair(-end, edge), {-firm, earth}, {firm, earth}, {end, edge}})
      mesh.Add(middle + side * distance, color);
  }
  mesh.Show(road, RoadShader);
}

/// Adds two ranges of hills beyond the sea. The farther range is pale.
void BuildHills(GameObject& hills, bool isWinter) {
  constexpr int corners = 96;
  const float snow = isWinter ? 0.65f : 0;
  auto addRange = [&](const char* name, int queue, float distance, float height, float phase, const Color& foot,
                      const Color& top) {
    RowMesh mesh(2);
    for (int i = 0; i <= corners; ++i) {
      const float angle = 2 * Mathf::Pi * static_cast<float>(i % corners) / corners;
      const float wave = 1.1f + 0.5f * std::sin(5 * angle + phase) + 0.35f * std::sin(11 * angle + 2 * phase) +
                         0.15f * std::sin(29 * angle);
      const Vector3 place(distance * std::sin(angle), -2, distance * std::cos(angle));
      mesh.Add(place, Color::Lerp(foot, Color::White, snow));
      mesh.Add(place + Vector3::Up * (height * wave), Color::Lerp(top, Color::White, snow));
    }
    const Ref<GameObject> range = hills.Child(name);
    mesh.Show(*range, HillShader);
    range->GetComponent<Renderer>()->SharedMaterial()->SetRenderQueue(queue);
  };
  addRange("Far", 2020, 480, 30, 2, {0.66f, 0.75f, 0.79f}, {0.56f, 0.66f, 0.71f});
  addRange("Near", 2021, 420, 14, 0, {0.52f, 0.62f, 0.6f}, {0.42f, 0.53f, 0.5f});
}

void BakeLight(const std::vector<Ref<GameObject>>& walls) {
  LightmapSettings::SetLightmaps({{.Color = New<Texture2D>(16, 16)}});
  for (const Ref<GameObject>& wall : walls) wall->GetComponentInChildren<Renderer>(true)->LightmapIndex = Lightmap;
}

/// Adds a rectangle with the sides `u` and `v`, which meet at `corner`.
void AddSheet(GameObject& object, const std::string& shader, const Vector3& corner, const Vector3& u,
              const Vector3& v) {
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices({corner, corner + v, corner + u + v, corner + u});
  mesh->SetNormals(std::vector(4, Vector3::Cross(v, u).Normalized()));
  mesh->SetUv({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
  mesh->SetTriangles({0, 1, 2, 0, 2, 3});
  object.AddComponent<MeshFilter>()->SetSharedMesh(mesh);
  object.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(shader)));
}

void BuildSea(GameObject& sea) {
  sea.Layer = PlanarReflection::WaterLayer;
  sea.GetTransform()->SetLocalPosition({0, -2, 0});
  AddSheet(sea, SeaShader, {-500, 0, -500}, {1000, 0, 0}, {0, 0, 1000});
  const Ref<ReflectiveWater> water = sea.AddComponent<ReflectiveWater>();
  water->HighLayers = water->MediumLayers = ~(1 << ObjectLayers::Details);  // the water does not reflect the grass
}

/// Builds a tuft of grass, whose blades lean in different directions.
void BuildTuft(GameObject& tuft) {
  constexpr int blades = 5;
  std::vector<Vector3> vertices;
  std::vector<int> triangles;
  for (int i = 0; i < blades; ++i) {
    const Quaternion turn = Quaternion::Euler(0, 360.0f * i / blades, 0);
    for (const Vector3& corner :
         {Vector3(-0.07f, 0, 0.05f), Vector3(0.02f, 0.35f + 0.05f * (i % 3), 0.25f), Vector3(0.07f, 0, 0.05f)}) {
      triangles.push_back(static_cast<int>(vertices.size()));
      vertices.push_back(turn * corner);
    }
  }
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices(vertices);
  mesh->SetNormals(std::vector(vertices.size(), Vector3::Up));  // the grass is lit like the ground
  mesh->SetUv(std::vector<Vector2>(vertices.size()));
  mesh->SetTriangles(triangles);
  tuft.AddComponent<MeshFilter>()->SetSharedMesh(mesh);
  tuft.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(GrassShader)));
}

/// Returns how much decoration the player wants, from 0 to 4.
int DecorationLevel() {
  const auto& options = *GameSettings::Instance;
  return options ? options->DecorationLevel : 4;
}

/// Places tufts of grass in rows. A wave moves them a little, so that the rows are not noticeable.
ScatterChunk GrassAround(const Vector3& centre, float width) {
  constexpr int perSide = 6;
  ScatterChunk chunk{.Position = centre, .LightmapIndex = Lightmap};
  for (int i = 0; i < perSide * perSide; ++i) {
    if ((i % perSide + i / perSide * 2) % 4 >= DecorationLevel()) continue;
    const Vector2 cell(i % perSide + 0.5f + 0.4f * std::sin(7.0f * i), i / perSide + 0.5f + 0.4f * std::cos(3.0f * i));
    const Vector3 place = Vector3(cell.X / perSide - 0.5f, 0, cell.Y / perSide - 0.5f) * width, world = centre + place;
    if (std::fabs(world.X - RoadAt(world.Z)) < RoadWidth) continue;
    chunk.Items.push_back({place, Vector2(world.X, world.Z) / MapWidth + Vector2(0.5f, 0.5f)});
  }
  return chunk;
}

void BuildGrass(GameObject& grass) {
  constexpr float chunkWidth = 20;  // metres; players would notice when a larger chunk appears
  Ref<GameObject> tuft = GameObject::Prefab("Tuft", &BuildTuft);
  grass.AddComponent<ScatterColorSet>()->Colors = {{0.36f, 0.44f, 0.24f}, {0.44f, 0.5f, 0.28f}, {0.53f, 0.54f, 0.32f}};
  DetailScatter& scatter = *grass.AddComponent<DetailScatter>();
  scatter.Prototypes = {{tuft, 0.7f, 1.4f}};
  for (float x = (chunkWidth - MapWidth) / 2; x < MapWidth / 2; x += chunkWidth) {
    for (float z = (chunkWidth - MapWidth) / 2; z < MapWidth / 2; z += chunkWidth)
      scatter.Chunks.push_back(GrassAround({x, 0, z}, chunkWidth));
  }
}

/// Adds a heap of stones in each corner of the map. The MeshCombiner reduces each heap to one draw call.
void BuildRubble(GameObject& rubble) {
  rubble.AddComponent<MeshCombiner>();
  Ref<Material> stone;
  for (const Vector3& heap : {Vector3(-97, 0, -97), Vector3(-97, 0, 97), Vector3(97, 0, -97), Vector3(97, 0, 97)}) {
    for (const Vector3& place : {Vector3(-0.6f, 0.15f, 0), Vector3(0.5f, 0.15f, 0.4f), Vector3(0, 0.15f, -0.7f)}) {
      rubble.Child("Stone", [&](GameObject& object) {
        object.GetTransform()->SetLocalPosition(heap + place);
        Ref<MeshRenderer> look = DecalPrefabs::AddBoxLook(object, {0.7f, 0.3f, 0.5f}, DecalPrefabs::Stone);
        if (!stone) stone = look->SharedMaterial();
        look->SetSharedMaterial(stone);
        look->LightmapIndex = Lightmap;
      });
    }
  }
}

/// Adds a poster in front of a wall. Shots leave marks on it, as on the wall. Players without decoration see neither
/// the poster nor its shadow.
void BuildPoster(GameObject& poster) {
  constexpr float width = 3.2f, height = 1.8f;
  poster.GetTransform()->SetLocalPosition({-40, 1.5f, -1.05f});  // on the sunny side of the wall
  AddSheet(poster, DecalPrefabs::SceneryShader, {-width / 2, -height / 2, -0.02f}, {width, 0, 0}, {0, height, 0});
  poster.Layer = ObjectLayers::Surfaces;
  poster.AddComponent<MeshCollider>()->SharedMesh = poster.GetComponent<MeshFilter>()->SharedMesh();
  poster.AddComponent<DecalReceiver>()->Renderer = poster.GetComponent<Renderer>();
  poster.GetComponent<Renderer>()->SharedMaterial()->SetInt(MeshDataCache::ValueProperty, DecalPrefabs::Stone);
  Ref<ShadowCasterPair> pair = poster.AddComponent<ShadowCasterPair>();
  pair->Renderer = poster.GetComponent<Renderer>();
  pair->ShadowObject = poster
                           .Child("Shadow",
                                  [](GameObject& shadow) {
                                    DecalPrefabs::AddBoxLook(shadow, {width, height, 0.01f}, DecalPrefabs::Stone);
                                  })
                           ->GetTransform();
}

/// Adds a lamp. It only shines for players who want decoration.
void AddLamp(GameObject& map, const Vector3& place) {
  map.Child("Lamp", [&](GameObject& lamp) {
    lamp.GetTransform()->SetLocalPosition(place);
    DecalPrefabs::AddBoxLook(lamp, {0.3f, 0.3f, 0.3f}, DecalPrefabs::Stone)
        ->SharedMaterial()
        ->SetColor(Color(4, 3, 1.2f));  // brighter than moonlight
    Ref<Light> light = lamp.AddComponent<Light>();
    lamp.AddComponent<LightFlicker>();
    lamp.AddComponent<RenderMarker>()->Target = light;
  });
}

}  // namespace

void DressPracticeMap(GameObject& map, const Ref<GameObject>& ground, const std::vector<Ref<GameObject>>& walls,
                      bool isWinter) {
  BakeLight(walls);
  AddTexture(map, "Textures/Grass.png", 10, {0.49f, 0.56f, 0.38f}, {ground});
  AddTexture(map, "Textures/Concrete.png", 4, {0.68f, 0.67f, 0.65f}, walls);
  map.Child("Road", BuildRoad);
  map.Child("Sea", BuildSea);
  map.Child("Hills", [=](GameObject& hills) { BuildHills(hills, isWinter); });
  if (DecorationLevel() > 0) {
    map.Child("Grass", BuildGrass);
    map.Child("Rubble", BuildRubble);
  }
  map.Child("Posters", [&](GameObject& posters) {
    posters.AddComponent<OptionalSceneObject>();
    AddTexture(map, "Pictures/PracticeGround", 1, Color::Gray, {posters.Child("Poster", BuildPoster)});
  });
  map.AddComponent<RenderMarkerSettings>();
  for (float x : {-40.0f, 40.0f}) AddLamp(map, {x, 3.15f, 0});
}

}  // namespace game
