/*
 * Checks how DetailScatter turns prototypes and placed items into one mesh per chunk, and how
 * settings and graphics memory limit the result. The tests take a scatter from the shared fixture,
 * change it, build it and inspect the renderers below the map object. Where Random::Script is
 * used, the numbers are consumed in the order in which Build draws them, so a new or moved draw
 * shifts the expected values.
 */
#include "render/scenery/detail_scatter.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/render_settings.h"
#include "platform/graphics/texture.h"
#include "platform/machine/system_info.h"
#include "render/scenery.h"
#include "render/scenery/map_dressing.h"
#include "support/expected_errors.h"

using namespace test;
using DetailScatterTest = MapDressing;

TEST_F(DetailScatterTest, DetailIsRotatedScaledAndColouredAtRandom) {
  Ref<DetailScatter> scatter = AddScatter(Grid(1, 1));
  map->AddComponent<ScatterColorSet>()->Colors = {Color::Red, Color::Green};
  // Taken before both builds: after a frame only one mesh more may be alive, so the second build
  // has to dispose of the first one's mesh.
  const std::size_t meshes = LiveObjects<Mesh>();
  scatter->Build();
  Random::Script({0, 0.25, 0.5, 0.75});  // selects the prefab, 90 degrees, twice the size, and green
  scatter->Build();
  ASSERT_EQ(Renderers().size(), 1u);
  const MeshData& mesh = MeshOf(Renderers()[0])->Data();
  // The item is at x = 4 in its chunk and the corner is 0.5 m from the quad's middle, doubled to 1
  // m: 4 - 1 = 3. The chunk's 100 m are not in the vertices, but they do appear in the bounds
  // below.
  EXPECT_CLOSE(mesh.Vertices.at(0), Vector3(3, 0, 1));
  EXPECT_EQ(mesh.Colors, std::vector(4, Color::Green));
  EXPECT_EQ(mesh.Uv2, std::vector(4, Vector2(0.25f, 0.5f)));
  EXPECT_CLOSE(Renderers()[0]->Bounds().Center, Vector3(104, 0, 0));
  EXPECT_EQ(Renderers()[0]->GetGameObject()->Layer, 29);
  runtime.Frame(0.1f);
  EXPECT_EQ(LiveObjects<Mesh>(), meshes + 1);
}

TEST_F(DetailScatterTest, DetailIsReducedByWholeGroupsOfFaces) {
  Ref<DetailScatter> scatter = AddScatter(Grid(1, 1));
  scatter->Chunks[0].Items.resize(3);
  scatter->Density = 0.5f;
  // Four draws for each of the three items. Twelve indices are two quads of six, so one quad
  // disappears as a whole, and a last draw equal to the density of 0.5 still keeps its quad.
  Random::Script({0, 0, 0, 0.4, 0, 0, 0, 0.6, 0, 0, 0, 0.5});
  scatter->Build();
  EXPECT_EQ(MeshOf(Renderers().at(0))->Triangles().size(), 12u);
}

TEST_F(DetailScatterTest, ChunksShareOneMaterialForEachLightmap) {
  LightmapSettings::SetLightmaps({{Texture2D::Black()}, {Texture2D::White()}});
  Ref<DetailScatter> scatter = AddScatter(Grid(1, 1));
  scatter->Chunks = {{.LightmapIndex = -1}, {.LightmapIndex = 1}, {.LightmapIndex = -1}};
  scatter->Build();
  EXPECT_EQ(Renderers().at(0)->SharedMaterial(), Renderers().at(2)->SharedMaterial());
  EXPECT_FALSE(Renderers()[0]->SharedMaterial()->GetTexture(DetailScatter::LightmapId));
  EXPECT_EQ(Renderers()[1]->SharedMaterial()->GetTexture(DetailScatter::LightmapId), Texture2D::White());
  EXPECT_EQ(Renderers()[1]->SharedMaterial()->GetFloat(DetailScatter::CullDistanceId), 200);
}

TEST_F(DetailScatterTest, InvalidDetailIsReportedAndSkipped) {
  Ref<DetailScatter> scatter = AddScatter(Grid(1, 1));
  scatter->Prototypes.push_back({scatter->Prototypes[0].Prefab, 2, 1});
  scatter->Prototypes.push_back({map});
  EXPECT_FALSE(scatter->CanBuild());
  // Two errors for the prototypes (minimum size above the maximum, object without a mesh), one for
  // the unknown lightmap and one for the build without chunks.
  ExpectErrors(2 + 1 + 1);
  scatter->Build();
  EXPECT_TRUE(scatter->CanBuild() && scatter->HasChildren());
  EXPECT_THROW(scatter->Validate(), ScatterValidationException);
  scatter->SurfaceSettings = {.Surface = map, .SourceObjects = {map}};
  EXPECT_NO_THROW(scatter->Validate());

  // No lightmap has index 5. This one chunk leaves the whole scatter without children, including
  // the chunk that was built before.
  scatter->Chunks.push_back({.LightmapIndex = 5});
  scatter->Build();
  EXPECT_FALSE(scatter->HasChildren());
  scatter->ClearChunks();
  scatter->Build();
}

TEST_F(DetailScatterTest, LittleGraphicsMemoryLimitsTheDetail) {
  Ref<Camera> camera = GameObject::Create("Camera")->AddComponent<Camera>();
  camera->GetGameObject()->Tag = "MainCamera";
  Ref<DetailScatter> scatter = AddScatter(Grid(1, 1));
  // The pairs lie on both sides of each limit: nothing up to 512, at most 0.3 up to 1100, at most
  // 0.4 up to 2100, and above that the requested 0.9.
  for (auto [megabytes, density] :
       {std::pair(512, 0.0f), {513, 0.3f}, {1100, 0.3f}, {1101, 0.4f}, {2100, 0.4f}, {2101, 0.9f}}) {
    SystemInfo::GraphicsMemorySize = megabytes;
    scatter->ApplySettings(80, 40, 5, 0.9f);
    EXPECT_EQ(scatter->Density, density);
    EXPECT_EQ(scatter->CullDistance, megabytes == 512 ? 0 : 80);
    // Layer 29 is the layer of the chunk objects. Its distance on the camera stays at 80 even
    // where the scatter's own becomes 0.
    EXPECT_EQ(camera->LayerCullDistances()[29], 80);
  }
}
