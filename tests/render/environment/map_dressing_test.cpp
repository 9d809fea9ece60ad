/*
 * Checks how a map's small scenery is produced at run time: scattered detail, merged meshes,
 * shadow copies and cached mesh data. The tests share a fixture with a runtime, a root object and
 * one material; most add a component to that root and let it act by a direct call or by running
 * frames. Results are read from the renderers found under the root, so whatever is generated has
 * to be parented there. Random draws are scripted where an exact outcome is expected.
 */
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/render_settings.h"
#include "platform/graphics/texture.h"
#include "platform/machine/system_info.h"
#include "render/scenery.h"
#include "render/scenery/detail_scatter.h"
#include "render/scenery/mesh_combiner.h"
#include "render/shadows/shadow_caster_copies.h"
#include "support/expected_errors.h"

using namespace test;

namespace {

class MapDressing : public testing::Test {
 protected:
  // The chunk stands at x = 100 and its one item at x = 4 within it. The tuft is not put under the
  // map, so Renderers() finds what was built and not the prototype.
  Ref<DetailScatter> AddScatter(const Ref<Mesh>& tuft) {
    Ref<DetailScatter> scatter = map->AddComponent<DetailScatter>();
    scatter->Prototypes = {{Shown(tuft)->GetGameObject(), 1, 3}};
    scatter->Chunks = {{.Items = {{{4, 0, 0}, {0.25f, 0.5f}}}, .Position = {100, 0, 0}}};
    return scatter;
  }
  Ref<MeshRenderer> AddRock(const Vector3& position, const Ref<Mesh>& mesh = Grid(1, 1)) {
    Ref<MeshRenderer> rock = Shown(mesh, position, stone);
    rock->GetTransform()->SetParent(map->GetTransform());
    return rock;
  }
  std::vector<Ref<MeshRenderer>> Renderers() const { return map->GetComponentsInChildren<MeshRenderer>(); }
  static Ref<Mesh> MeshOf(const Ref<MeshRenderer>& renderer) {
    return renderer->GetComponent<MeshFilter>()->SharedMesh();
  }

  /// A square of 2 m whose two triangles are sub-meshes; the first one is stretched to this length.
  static Ref<Mesh> TwoParts(float length) {
    // The first triangle has a base of 2 m along z, so its area equals length; the second has an
    // area of 1. Both use vertices 1 and 2.
    Ref<Mesh> mesh = New<Mesh>();
    mesh->SetVertices({{-length, 0, 0}, {0, 0, 1}, {0, 0, -1}, {1, 0, 0}});
    mesh->SetSubMeshCount(2);
    mesh->SetTriangles({0, 1, 2}, 0);
    mesh->SetTriangles({2, 1, 3}, 1);
    return mesh;
  }

  Runtime runtime;
  Ref<GameObject> map = GameObject::Create("Map");
  Ref<Material> stone = PlainMaterial();
};

}  // namespace

TEST_F(MapDressing, DetailIsTurnedScaledAndColouredByItsDraws) {
  Ref<DetailScatter> scatter = AddScatter(Grid(1, 1));
  map->AddComponent<ScatterColorSet>()->Colors = {Color::Red, Color::Green};
  const std::size_t meshes = LiveObjects<Mesh>();
  scatter->Build();
  // The scale is 1 + 0.5 * (3 - 1) = 2, and the colour index 0.75 * 2 = 1.5 is cut to 1.
  Random::Script({0, 0.25, 0.5, 0.75});  // the copy, 90 degrees, twice the size, green
  scatter->Build();
  ASSERT_EQ(Renderers().size(), 1u);
  const MeshData& mesh = MeshOf(Renderers()[0])->Data();
  // The mesh is in chunk space: the item's x of 4 is in the vertices, while the chunk's 100 first
  // shows in the bounds.
  EXPECT_CLOSE(mesh.Vertices.at(0), Vector3(3, 0, 1));
  EXPECT_EQ(mesh.Colors, std::vector(4, Color::Green));
  EXPECT_EQ(mesh.Uv2, std::vector(4, Vector2(0.25f, 0.5f)));
  EXPECT_CLOSE(Renderers()[0]->Bounds().Center, Vector3(104, 0, 0));
  EXPECT_EQ(Renderers()[0]->GetGameObject()->Layer, 29);
  // One mesh more than before both builds means that the second build replaced the mesh of the
  // first.
  runtime.Frame(0.1f);
  EXPECT_EQ(LiveObjects<Mesh>(), meshes + 1);
}

TEST_F(MapDressing, DetailIsThinnedByWholeFaceGroups) {
  Ref<DetailScatter> scatter = AddScatter(Grid(1, 1));
  scatter->Chunks[0].Items.resize(3);
  scatter->Density = 0.5f;
  // Four draws for each copy, the last of which decides about its faces. At a density of 0.5 two
  // of the three copies stay, the one that draws exactly 0.5 among them: 2 copies * 2 triangles *
  // 3 indices = 12.
  Random::Script({0, 0, 0, 0.4, 0, 0, 0, 0.6, 0, 0, 0, 0.5});
  scatter->Build();
  EXPECT_EQ(MeshOf(Renderers().at(0))->Triangles().size(), 12u);
}

TEST_F(MapDressing, ChunksShareAMaterialForEachLightmap) {
  LightmapSettings::SetLightmaps({{Texture2D::Black()}, {Texture2D::White()}});
  Ref<DetailScatter> scatter = AddScatter(Grid(1, 1));
  scatter->Chunks = {{.LightmapIndex = -1}, {.LightmapIndex = 1}, {.LightmapIndex = -1}};
  scatter->Build();
  EXPECT_EQ(Renderers().at(0)->SharedMaterial(), Renderers().at(2)->SharedMaterial());
  EXPECT_FALSE(Renderers()[0]->SharedMaterial()->GetTexture(DetailScatter::LightmapId));
  EXPECT_EQ(Renderers()[1]->SharedMaterial()->GetTexture(DetailScatter::LightmapId), Texture2D::White());
  EXPECT_EQ(Renderers()[1]->SharedMaterial()->GetFloat(DetailScatter::CullDistanceId), 200);
}

TEST_F(MapDressing, BadDetailIsReportedAndLeftOut) {
  Ref<DetailScatter> scatter = AddScatter(Grid(1, 1));
  // A lower scale above the upper one, then an object that has no mesh. The first build reports
  // both and drops them, so CanBuild() holds afterwards.
  scatter->Prototypes.push_back({scatter->Prototypes[0].Prefab, 2, 1});
  scatter->Prototypes.push_back({map});
  EXPECT_FALSE(scatter->CanBuild());
  // Two for the prototypes, one for the chunk whose lightmap does not exist and one for the build
  // without chunks.
  ExpectErrors(2 + 1 + 1);
  scatter->Build();
  EXPECT_TRUE(scatter->CanBuild() && scatter->HasChildren());
  EXPECT_THROW(scatter->Validate(), ScatterValidationException);
  scatter->SurfaceSettings = {.Surface = map, .SourceObjects = {map}};
  EXPECT_NO_THROW(scatter->Validate());

  scatter->Chunks.push_back({.LightmapIndex = 5});
  scatter->Build();
  EXPECT_FALSE(scatter->HasChildren());
  scatter->ClearChunks();
  scatter->Build();
}

TEST_F(MapDressing, LittleGraphicsMemoryLimitsTheDetail) {
  Ref<Camera> camera = GameObject::Create("Camera")->AddComponent<Camera>();
  camera->GetGameObject()->Tag = "MainCamera";
  Ref<DetailScatter> scatter = AddScatter(Grid(1, 1));
  // The sizes sit on both sides of each limit: up to 512 detail is off, up to 1100 the density is
  // 0.3, up to 2100 it is 0.4, and above that the requested 0.9 stands.
  for (auto [megabytes, density] :
       {std::pair(512, 0.0f), {513, 0.3f}, {1100, 0.3f}, {1101, 0.4f}, {2100, 0.4f}, {2101, 0.9f}}) {
    SystemInfo::GraphicsMemorySize = megabytes;
    scatter->ApplySettings(80, 40, 5, 0.9f);
    EXPECT_EQ(scatter->Density, density);
    EXPECT_EQ(scatter->CullDistance, megabytes == 512 ? 0 : 80);
    EXPECT_EQ(camera->LayerCullDistances()[29], 80);
  }
}

TEST_F(MapDressing, NearSceneryOfOneLookBecomesOneDraw) {
  // These two can merge. Of the others, lit differs by its lightmap, far is out of reach and
  // batched is not counted at all, which leaves 4 sub-meshes in 3 draws.
  Ref<MeshRenderer> first = AddRock({2.5f, 0, 0}), second = AddRock({-0.25f, 0, 0});
  Ref<MeshRenderer> lit = AddRock({1, 0, 0}), far = AddRock({30, 0, 0}), batched = AddRock({1, 0, 0});
  first->LightmapScaleOffset = {0.5f, 0.5f, 0.1f, 0.2f};
  second->GetTransform()->SetEulerAngles({0, 0, 90});
  lit->LightmapIndex = 0;
  batched->IsPartOfStaticBatch = true;
  Ref<GameObject> emptied = first->GetGameObject(), solid = second->GetGameObject();
  solid->AddComponent<BoxCollider>();
  Ref<MeshCombiner> combiner = map->AddComponent<MeshCombiner>();
  combiner->PositionColors = true;
  runtime.Advance(0.2f, 0.1f);

  EXPECT_EQ(std::pair(combiner->SubmeshCount, combiner->CombinedDrawCount), std::pair(4, 3));
  EXPECT_TRUE(!first && !second && lit && far && batched);
  // An object that lost its renderer is switched off, unless something else on it, here the
  // collider, is still of use.
  EXPECT_TRUE(!emptied->ActiveSelf() && solid->ActiveSelf());
  const Ref<MeshRenderer> combined = Renderers().back();
  const MeshData& mesh = MeshOf(combined)->Data();
  ASSERT_EQ(mesh.Vertices.size(), 8u);
  EXPECT_CLOSE(combined->GetTransform()->TransformPoint(mesh.Vertices[2]), Vector3(3, 0, 0.5f));
  // Lightmap coordinates are scaled and then moved: 0.5 * 0.5 + 0.1 = 0.35 and 0.5 * 0.5 + 0.2 =
  // 0.45.
  EXPECT_CLOSE(mesh.Uv2[2], Vector2(0.35f, 0.45f));
  EXPECT_CLOSE(mesh.Normals[4], Vector3::Left);
  EXPECT_CLOSE(mesh.Tangents[4], Vector4(0, 1, 0, 1));
  // Red holds the fraction of the source's x in 256ths: 2.5 gives 0.5 and so 128, while -0.25
  // wraps to 0.75 and gives 192.
  EXPECT_EQ(std::pair(+Color32(mesh.Colors[0]).R, +Color32(mesh.Colors[4]).R), std::pair(128, 192));
  combiner->OnDrawGizmos();
  EXPECT_EQ(DrawLog::Count(DrawKind::Gizmo), 12);
}

TEST_F(MapDressing, WhatIsTooLargeToCombineStaysInItsSource) {
  Ref<MeshRenderer> source = AddRock({}, TwoParts(11));
  source->SetSharedMaterials({PlainMaterial(), stone});
  source->SharedMaterial()->SetName("Wood");
  AddRock({2, 0, 0});
  map->AddComponent<MeshCombiner>()->Combine();
  // The long triangle, with its area of 11, exceeds the size of a group and stays behind with its
  // own material. The other one joins the rock, which makes 3 + 4 = 7 vertices.
  EXPECT_NEAR(AreaSeenFrom(Vector3::Up, MeshOf(source)->Vertices(), MeshOf(source)->Triangles()), 11, 1e-4);
  ASSERT_EQ(source->SharedMaterials().size(), 1u);
  EXPECT_TRUE(source->SharedMaterial()->Name().starts_with("Wood"));
  EXPECT_EQ(MeshOf(Renderers().back())->Data().Normals.size(), 7u);  // one part had none
}

TEST_F(MapDressing, GroupsStayWithinTheirSize) {
  // Five rocks span 9 m and fit the limit of 10, six span 11 m and do not. Three groups are
  // therefore the least possible, and the bound of five leaves the grouping some freedom.
  for (int i = 0; i < 12; ++i) AddRock({i * 2.0f, 0, 0});
  Ref<MeshCombiner> combiner = map->AddComponent<MeshCombiner>();
  combiner->Analyse();
  EXPECT_LE(combiner->CombinedDrawCount, 5);
  for (const CombineGroup& group : combiner->Groups) EXPECT_LE(group.Bounds.Size().Magnitude(), 10);
}

TEST_F(MapDressing, LightmappedSceneryGetsCopiesThatOnlyCastShadows) {
  map->GetTransform()->SetPosition({5, 0, 0});
  Ref<MeshRenderer> lit = AddRock({1, 2, 3});
  lit->LightmapIndex = 0;
  lit->GetTransform()->SetLocalScale({2, 2, 2});
  AddRock({});
  Ref<Transform> group = map->Child("Group")->GetTransform();
  lit->GetTransform()->SetParent(group);
  // This moves and shrinks the rock inside the group, so the copy has to follow the whole chain of
  // transforms to get equal bounds.
  group->SetLocalScale({0.5f, 0.5f, 0.5f});
  map->AddComponent<ShadowCasterCopies>();
  runtime.Frame(0.1f);
  ASSERT_EQ(Renderers().size(), 3u);
  const Ref<MeshRenderer> copy = Renderers().back();
  EXPECT_EQ(copy->ShadowCastingMode, ShadowCasting::ShadowsOnly);
  EXPECT_EQ(copy->Bounds(), lit->Bounds());
  EXPECT_EQ(copy->SharedMaterial(), stone);
}

TEST_F(MapDressing, TheCacheKeepsWhatItFirstRead) {
  Ref<Mesh> mesh = TwoParts(2);
  Ref<MeshRenderer> renderer = AddRock({}, mesh);
  stone->SetFloat(MeshDataCache::ValueProperty, -2.7f);
  MeshDataCache cache;
  // One value for each vertex: -2.7 is cut towards zero, and vertex 3 keeps 0 because the second
  // sub-mesh has no material yet.
  EXPECT_EQ(cache.TriangleValues(mesh, renderer), (std::vector{-2, -2, -2, 0}));
  EXPECT_CLOSE(cache.TriangleData(mesh).Centres.at(0), Vector3(-2 / 3.0f, 0, 0));
  // The distance from the centre at -2/3 to the farthest corner at -2.
  EXPECT_FLOAT_EQ(cache.TriangleData(mesh).Radii.at(0), 4 / 3.0f);
  renderer->SetSharedMaterials({stone, PlainMaterial()});
  // The second sub-mesh now has a material without the value and overwrites the shared vertices 1
  // and 2 with 0. The cached result is not replaced, as the -2 read after Clear() shows.
  EXPECT_EQ(cache.ComputeTriangleValues(mesh, renderer), (std::vector{-2, 0, 0, 0}));
  mesh->Clear();
  EXPECT_EQ(cache.TriangleValues(mesh, renderer)[1], -2);
  EXPECT_EQ(cache.Vertices(mesh).size(), 4u);
}
