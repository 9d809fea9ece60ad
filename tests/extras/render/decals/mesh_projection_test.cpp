/*
 * Checks decals that are projected on meshes, terrain and skinned meshes. A builder collects
 * entries: each begins with its box, source geometry is appended to the current entry, a clipper
 * cuts it to the box, and a simplifier can drop vertices that add nothing. The output then spreads
 * the entries over chunk meshes. Tests choose the channel preset and modes before adding entries,
 * since an output in use rejects a new preset. Many checks compare areas seen from above, which
 * are easy to derive from the box and must survive clipping and simplifying.
 */
#include "extras/render/decals/projection/mesh_projector.h"
#include "extras/render/decals/projection/mesh_simplifier.h"
#include "extras/render/decals/projection/projection_clipper.h"
#include "extras/render/decals/projection/projection_mesh_combiner.h"
#include "platform/machine/quality.h"
#include "render/scenery.h"

using namespace test;

namespace {

constexpr Matrix4x4 AsItIs = Matrix4x4::Identity;

template <class Output, class Builder, class Data>
class ProjectionTest : public testing::Test {
 protected:
  ProjectionTest() {
    // Entries from Begin use region 1 for the first UV set and region 0 for the second. Region 1
    // is the right half and the lowest quarter of the texture, so the middle of a box gets (0.75,
    // 0.125).
    output->UvRegions = {{}, {.Min = {0.5f, 0}, .Max = {1, 0.25f}}};
    output->Uv2Regions = {{.Max = {0.1f, 0.1f}}};
    output->SetPreset(ChannelPreset::Custom);
  }

  /// Begins an entry with a box from 1 m above the plane y = 0 to 1 m below it.
  std::shared_ptr<Data> Begin(float x, float z, float size, float yaw = 0, float angle = 90) {
    // The position is the middle of the top face, not of the box: y = 1 with a height of 2 reaches
    // down to y = -1. The values after the angle are the push of 0.5 along the normals, the two
    // region indices, the colour and its blend factor.
    auto entry = std::make_shared<Data>(Vector3(x, 1, z), Quaternion::Euler(0, yaw, 0), Vector3(size, 2, size), angle,
                                        0.5f, 1, 0, Color::Red, 0.25f);
    builder.AddEntry(entry);
    return entry;
  }
  // The area is signed: triangles that face down count as negative, so flipped faces show up as
  // missing area.
  float Area() const { return AreaSeenFrom(Vector3::Up, builder.Vertices, builder.Triangles); }
  Ref<Mesh> ChunkMesh(int index = 0) const { return output->Chunks.at(index)->GetMesh(); }

  Runtime runtime;
  // Must stay declared before the builder, which is constructed from it.
  Ref<Output> output = GameObject::Create("Projections")->AddComponent<Output>();
  Builder builder{output};
};

class Projection : public ProjectionTest<ProjectionOutputComponent, ProjectedMeshBuilder, ProjectionData> {
 protected:
  std::shared_ptr<ProjectionData> Project(const Ref<Mesh>& mesh, float x, float z, float size, float yaw = 0) {
    auto entry = Begin(x, z, size, yaw);
    // Geometry goes to the entry opened last, and the clipper cuts that entry to its box, so the
    // entry has to be begun first.
    builder.AddMesh(mesh, AsItIs, AsItIs);
    clipper.Clip(builder);
    return entry;
  }
  /// Adds vertices, and one triangle with the last vertex.
  void AddVertices(int count) {
    const std::vector<Vector3> vertices(count), normals(count, Vector3::Up);
    // Vertex 5 is used as well, so count must be at least 6. The last vertex is indexed so that
    // tests can see whether indices were rebased to their chunk.
    const std::vector triangles{0, 5, count - 1};
    Begin(0, 0, 1);
    builder.AddMesh({.Vertices = &vertices, .Normals = &normals, .Triangles = &triangles}, AsItIs, AsItIs);
  }

  MeshTriangleClipper clipper;
};

class SkinnedProjection
    : public ProjectionTest<SkinnedProjectionOutputComponent, ProjectedSkinnedMeshBuilder, SkinnedProjectionData> {
 protected:
  /// A square of 4 m. Its left edge follows the first bone, its right edge the second bone.
  SkinnedProjection() {
    // The right edge splits its weight over three slots that all name bone 1. Reducing the number
    // of weights therefore changes the numbers but not the pose.
    const BoneWeight left{{1, 0}, {0, 1}}, right{{0.6f, 0.2f, 0.2f}, {1, 1, 1}};
    cloth->SetBoneWeights({left, left, right, right});
    cloth->SetBindposes({AsItIs, AsItIs});
  }

  Ref<Mesh> cloth = Grid(1, 4);
  std::vector<Ref<Transform>> bones{GameObject::Create("Left")->GetTransform(),
                                    GameObject::Create("Right")->GetTransform()};
};

}  // namespace

TEST_F(Projection, ProjectsTheBoxOnTheSurfaceWithItsTextureRegion) {
  output->SetTangentMode(TangentSource::Projected);
  output->SetUv2Mode(Uv2Source::Projected);
  output->SetUseColors(true);
  output->TintColor = {1, 1, 1, 0.5f};
  // Chunk vertices are stored in the output's local space. A moved, turned and scaled output shows
  // whether positions and directions are converted, and the checks below turn them back to world
  // space.
  output->GetTransform()->SetPose({5, 1, 0}, Quaternion::Euler(20, 30, 0));
  output->GetTransform()->SetLocalScale(Vector3::One * 2);
  Project(Grid(5, 10), 1.3f, -0.4f, 3);
  builder.PushAlongNormals();
  builder.BendNormals(1);
  output->RequestRebuild();
  output->UpdateMesh(builder);

  const MeshData& mesh = ChunkMesh()->Data();
  const Transform& space = *output->GetTransform();
  EXPECT_FALSE(output->NeedsRebuild);
  // The box covers 3 x 3 = 9 square metres; at scale 2, local lengths are halved, which leaves a
  // quarter of the area.
  EXPECT_NEAR(AreaSeenFrom(space.InverseTransformDirection(Vector3::Up), mesh.Vertices, mesh.SubMeshes[0].Indices),
              9 / 4.0, 1e-4);
  for (std::size_t i = 0; i < mesh.Vertices.size(); ++i) {
    const Vector3 place = space.TransformPoint(mesh.Vertices[i]);
    // The box has its centre at (1.3, -0.4) and a size of 3, so it starts at x = -0.2 and z =
    // -1.9. The share runs from 0 to 1 across it.
    const Vector2 share((place.X + 0.2f) / 3, (place.Z + 1.9f) / 3);
    EXPECT_NEAR(place.Y, 0.5f, 1e-4);
    EXPECT_CLOSE(mesh.Uv.at(i), Vector2(0.5f + share.X / 2, share.Y / 4));
    EXPECT_CLOSE(mesh.Uv2.at(i), share / 10);
    EXPECT_CLOSE(space.TransformDirection(mesh.Normals.at(i)), Vector3::Up);
    EXPECT_CLOSE(mesh.Tangents.at(i), Vector4(space.InverseTransformDirection(Vector3::Right), -1));
    // Red is mixed with a quarter of white, the colour used for a mesh without colours, which
    // gives (1, 0.25, 0.25). The tint then halves the alpha.
    EXPECT_CLOSE(mesh.Colors.at(i), Color(1, 0.25f, 0.25f, 0.5f));
  }
}

TEST_F(Projection, CutsCopiedChannelsAndSharesTheCuts) {
  // The UV sets are swapped on purpose: the first takes the mesh's second set, which in this grid
  // is half of its first. A mix-up of the channels would show.
  output->SetUvMode(UvSource::MeshUv2);
  output->SetUv2Mode(Uv2Source::MeshUv);
  output->SetTangentMode(TangentSource::Mesh);
  Begin(0, 0, 1);
  builder.AddMesh(Grid(1, 4), AsItIs, AsItIs);
  clipper.ClipByPlane(builder, {1, 0, 0, 1});
  ASSERT_EQ(builder.Vertices.size(), 5u);  // two corners, two points on the edges, one on the diagonal
  // The plane cuts a strip of 1 m off the 4 m square, leaving 3 x 4 = 12.
  EXPECT_NEAR(Area(), 12, 1e-5);
  for (int i = 0; i < 5; ++i) {
    EXPECT_CLOSE(builder.Uv2().at(i), Vector2(builder.Vertices[i].X + 2, builder.Vertices[i].Z + 2) / 4);
    EXPECT_CLOSE(builder.Uv().at(i), builder.Uv2()[i] / 2);
    EXPECT_CLOSE(Vector3(builder.Tangents().at(i)), Vector3::Right);
  }
  clipper.ClipByPlane(builder, {0, 1, 0, 0});  // the whole surface lies in this plane
  EXPECT_EQ(builder.CurrentEntry()->IndexCount(), 0);
}

TEST_F(Projection, ClippingAndSimplifyingKeepTheAreaOfAnyBox) {
  output->SetUvMode(UvSource::MeshUv);
  // The floor reaches 5 m from the origin in each direction. The largest random box has a half
  // diagonal of 3.54 m and a centre at most 1 m away, so it stays on the floor and its area must
  // be size squared.
  const Ref<Mesh> floor = Grid(10, 10);
  MeshSimplifier simplifier;
  for (int i = 0; i < 200; ++i) {
    const bool isOnTheGrid = i < 20;  // the sides of the box run through vertices
    const Vector2 place = isOnTheGrid ? Vector2(i % 3, i % 2) : Random::InsideUnitCircle();
    const float size = isOnTheGrid ? 1 + i % 4 : Random::Range(0.5f, 5.0f);
    builder.Clear();
    // The first ten boxes are aligned with the grid and the next ten are turned by 45 degrees, so
    // that their sides or diagonals meet its vertices.
    Project(floor, place.X, place.Y, size, isOnTheGrid ? 45 * (i / 10) : Random::Range(0.0f, 360.0f));
    ASSERT_NEAR(Area(), size * size, 2e-3) << i;
    simplifier.Simplify(builder);
    ASSERT_NEAR(Area(), size * size, 5e-3) << i;
    if (!isOnTheGrid) {
      EXPECT_LE(builder.Vertices.size(), 8u) << i;
    }
    for (std::size_t k = 0; k < builder.Triangles.size(); k += 3) {
      // A flipped triangle can be cancelled out by others that overlap it, leaving the total area
      // right. So each triangle is checked alone, with a little room for slivers.
      ASSERT_GT(AreaSeenFrom(Vector3::Up, builder.Vertices, std::span(builder.Triangles).subspan(k, 3)), -1e-4) << i;
    }
  }
}

TEST_F(Projection, SimplifyingKeepsVerticesThatDefineShapeOrTexture) {
  output->SetUvMode(UvSource::MeshUv);
  auto verticesLeft = [&](const std::function<void(Mesh&)>& change) {
    Ref<Mesh> mesh = Grid(2, 2);
    change(*mesh);
    builder.Clear();
    Begin(7, 3, 10);
    builder.AddMesh(mesh, AsItIs, Matrix4x4::Translate({7, 0, 3}));
    MeshSimplifier().Simplify(builder);
    EXPECT_NEAR(Area(), 4, 1e-4);
    return builder.CurrentEntry()->VertexCount();
  };
  // In a flat grid with even UVs, the centre and the four edge points add nothing, so 9 vertices
  // become the 4 corners.
  EXPECT_EQ(verticesLeft([](Mesh&) {}), 4);
  EXPECT_EQ(verticesLeft([](Mesh& mesh) {
              std::vector<Vector2> uv = mesh.Uv();
              // Vertex 4 is the centre of the 3 x 3 grid. Shifting its UV makes it necessary for
              // the texture, which leaves 4 corners and the centre.
              uv[4].X += 0.1f;
              mesh.SetUv(uv);
            }),
            5);
  EXPECT_EQ(verticesLeft([](Mesh& mesh) {
              std::vector<Vector3> vertices = mesh.Vertices();
              // Raising the centre bends the surface, and all 9 vertices stay. Seen from above the
              // area is still 4.
              vertices[4].Y = 0.3f;
              mesh.SetVertices(vertices);
            }),
            9);
  EXPECT_THROW(MeshSimplifier().Simplify(builder, -1, 0), ArgumentRangeError);
  EXPECT_THROW(MeshSimplifier().Simplify(builder, 0, 1.5f), ArgumentRangeError);
}

TEST_F(Projection, RemovesTrianglesThatFaceAwayAndFlipsMirroredOnes) {
  Ref<Mesh> mesh = Grid(1, 2);
  // Vertex 1 faces slightly down and is dropped with its triangle. Vertex 2 lies exactly at the
  // limit of 90 degrees and is kept. The remaining vertices are renumbered, so the indices below
  // refer to 0, 3 and 2 of the mesh.
  mesh->SetNormals({Vector3::Up, {1, -0.1f, 0}, Vector3::Right, Vector3::Up});
  Begin(0, 0, 4);
  builder.AddMesh(mesh, AsItIs, AsItIs);
  EXPECT_EQ(builder.Triangles, (std::vector{0, 2, 1}));

  mesh->SetNormals({});
  const Matrix4x4 mirror = Matrix4x4::Scale({-1, 1, 1});
  builder.AddMesh(mesh, mirror, mirror);
  // One triangle of 2 is left from the first mesh, and the mirrored one adds its full 4. Without
  // reversing its winding it would count as -4.
  EXPECT_NEAR(Area(), 2 + 4, 1e-5);
  EXPECT_EQ(builder.CurrentEntry()->VertexCount(), 7);
  // Normals that the mesh lacks are worked out for the builder; the source mesh must not be
  // changed.
  EXPECT_TRUE(mesh->Normals().empty());
}

TEST_F(Projection, WrapsTheTextureOverSteepSurfaces) {
  output->SetUvMode(UvSource::Wrapped);
  const std::vector<Vector3> vertices{{0, 0.6f, 0}, {0, -1, 0}}, normals(2, Vector3::Right);
  const std::vector<int> none;
  Begin(0, 0, 1);
  builder.AddMesh({.Vertices = &vertices, .Normals = &normals, .Triangles = &none}, AsItIs, AsItIs);
  // The height y = 0.6 lies 0.2 of the box height below its top. That moves the share from the
  // middle, 0.5, to 0.7, which is 0.5 + 0.7 / 2 = 0.85 in region 1. The vertex at the bottom stops
  // at the region's edge, 1.
  EXPECT_CLOSE(builder.Uv().at(0), Vector2(0.85f, 0.125f));
  EXPECT_CLOSE(builder.Uv().at(1), Vector2(1, 0.125f));
}

TEST_F(Projection, RejectsInvalidInputAndKeepsItsState) {
  const Ref<Mesh> floor = Grid(1, 2);
  EXPECT_THROW(builder.AddMesh(floor, AsItIs, AsItIs), NullReferenceError);
  EXPECT_THROW(builder.PushAlongNormals(), InvalidOperationError);
  output->SetUv2Mode(Uv2Source::MeshUv2);
  auto entry = Begin(0, 0, 1);
  EXPECT_THROW(builder.AddEntry(entry), InvalidOperationError);
  EXPECT_THROW(output->SetPreset(ChannelPreset::Custom), InvalidOperationError);
  EXPECT_THROW(entry->SetColorBlend(1.5f), ArgumentRangeError);
  EXPECT_THROW(builder.AddMesh(Ref<Mesh>(), AsItIs, AsItIs), ArgumentNullError);
  EXPECT_THROW(builder.AddTerrain(GameObject::Create("Land")->AddComponent<Terrain>(), AsItIs), InvalidOperationError);
  const MeshData& data = floor->Data();
  // The mesh has four vertices, so index 4 is the first one out of range.
  const std::vector beyond{0, 1, 4};
  EXPECT_THROW(
      builder.AddMesh({.Vertices = &data.Vertices, .Normals = &data.Normals, .Uv2 = &data.Uv2, .Triangles = &beyond},
                      AsItIs, AsItIs),
      IndexError);
  floor->SetUv2({});
  EXPECT_THROW(builder.AddMesh(floor, AsItIs, AsItIs), SizeMismatchError);
  // The atlas supplies the UV regions in this mode, and none is set, so region 1 does not exist.
  output->SetMaterialSource(ProjectionMaterial::Atlas);
  EXPECT_THROW(builder.AddMesh(Grid(1, 2), AsItIs, AsItIs), IndexError);
  // None of the rejected meshes may leave vertices behind in the entry.
  EXPECT_TRUE(builder.Vertices.empty());

  {
    // An output serves one builder at a time. The rival goes out of scope before the next check,
    // and its end must not release the output from the builder that holds it.
    ProjectedMeshBuilder rival(output);
    EXPECT_THROW(
        rival.AddEntry(std::make_shared<ProjectionData>(Vector3(), Quaternion::Identity, Vector3::One, 90, 0, 0, 0)),
        InvalidOperationError);
  }
  EXPECT_TRUE(output->IsInUse());
  // Removing the only entry releases the output, so the preset can be changed again.
  builder.RemoveEntry(*entry);
  output->SetPreset(ChannelPreset::Lightmapped);
  EXPECT_THROW(output->SetUvMode(UvSource::MeshUv), InvalidOperationError);
  EXPECT_THROW(output->UpdateMesh(builder), InvalidOperationError);
}

TEST_F(Projection, RemovingAnEntryKeepsTheOthersComplete) {
  const Ref<Mesh> floor = Grid(4, 20);
  auto first = Project(floor, -5, 0, 1), middle = Project(floor, 0, 0, 2), last = Project(floor, 5, 0, 3);
  const std::vector lastUv(builder.Uv().begin() + last->FirstVertex, builder.Uv().end());
  builder.RemoveEntry(*middle);
  EXPECT_NEAR(Area(), 1 + 9, 1e-4);
  // The last entry moves down to close the gap, and its index range starts right after the first
  // one's. LastIndex is inclusive.
  EXPECT_EQ(last->FirstIndex, first->LastIndex + 1);
  EXPECT_EQ(std::vector(builder.Uv().begin() + last->FirstVertex, builder.Uv().end()), lastUv);
  EXPECT_THROW(builder.RemoveEntry(*middle), InvalidOperationError);
  builder.RemoveEntry(*last);
  EXPECT_TRUE(first->IsCurrent);
  EXPECT_NEAR(Area(), 1, 1e-4);

  auto again = Project(floor, 5, 0, 3);
  builder.Uv();
  // The UVs were read while the builder still had its output. Removing an entry without one must
  // still shorten them along with the vertices.
  builder.SetOwner({});
  builder.RemoveEntry(*first);
  EXPECT_NEAR(Area(), 9, 1e-4);
  EXPECT_EQ(builder.Uv().size(), builder.Vertices.size());
  EXPECT_EQ(again->FirstVertex, 0);
}

TEST_F(Projection, SimplifyingKeepsTheAreaIfVerticesShareAPosition) {
  Ref<Mesh> mesh = Grid(2, 2);
  std::vector<Vector3> vertices = mesh->Vertices();
  // The middle row collapses into one point, which leaves triangles without area. The simplifier
  // has to cope with them without losing any of the visible surface.
  for (int i : {3, 5}) vertices[i] = vertices[4];
  mesh->SetVertices(vertices);
  Begin(0, 0, 4);
  builder.AddMesh(mesh, AsItIs, AsItIs);
  const float before = Area();
  MeshSimplifier().Simplify(builder);
  EXPECT_NEAR(Area(), before, 1e-4);
}

TEST_F(Projection, UsesOnlyChunksOfItsOwnKind) {
  auto skinned = output->GetGameObject()->AddComponent<SkinnedProjectionOutputComponent>();
  skinned->CollectChunks();
  EXPECT_EQ(output->Chunks.size(), 1u);
  ASSERT_EQ(skinned->Chunks.size(), 1u);
  EXPECT_NE(skinned->Chunks[0], output->Chunks[0]);
}

TEST_F(Projection, SamplesTerrainUnderItsBox) {
  Ref<Terrain> terrain = GameObject::Create("Land")->AddComponent<Terrain>();
  terrain->GetTransform()->SetPosition({100, 0, 0});
  terrain->TerrainData = New<TerrainData>();
  // 17 samples over 32 m lie 2 m apart. Vertices are checked in the terrain's own space, where x
  // starts at 0 although the terrain stands at x = 100.
  terrain->TerrainData->Size = {32, 16, 32};
  // Rises by 1 m for every 2 m along the x axis.
  for (int i = 0; i < 17 * 17; ++i) terrain->TerrainData->Heights.push_back(i % 17 / 16.0f);
  const struct {
    float X, Size, Detail, Angle;
    std::size_t Vertices;
    float Area;
  } cases[] = {{110, 6, 1, 90, 25, 64}, {110, 6, 0, 90, 4, 64}, {110, 10, 0.1f, 90, 9, 144},
               {100, 4, 1, 90, 6, 8},   {90, 4, 1, 90, 0, 0},   {110, 6, 1, 20, 0, 0}};
  // Whole cells are taken: a box of 6 m at x = 110 covers 7 to 13 locally, which widens to 6 to
  // 14, or 5 x 5 vertices and 8 x 8 = 64. At x = 100 half the box lies off the terrain, leaving 2
  // x 3 vertices. The slope is about 26.6 degrees, so the limit of 20 rejects it.
  for (const auto& each : cases) {
    builder.Clear();
    Begin(each.X, 10, each.Size, 0, each.Angle);
    each.Detail == 1 ? builder.AddTerrain(terrain, AsItIs) : builder.AddTerrainReduced(terrain, each.Detail, AsItIs);
    EXPECT_EQ(builder.Vertices.size(), each.Vertices) << &each - cases;
    EXPECT_NEAR(Area(), each.Area, 1e-3) << &each - cases;
    for (const Vector3& vertex : builder.Vertices) EXPECT_NEAR(vertex.Y, vertex.X / 2, 1e-4);
  }
  EXPECT_THROW(builder.AddTerrainReduced(terrain, 1.01f, AsItIs), ArgumentRangeError);
}

TEST_F(Projection, SpreadsWholeEntriesOverChunks) {
  const std::pair<std::vector<int>, std::vector<int>> cases[] = {{{40000, 40000, 40000}, {40000, 40000, 40000}},
                                                                 {{30000, 30000, 30000}, {60000, 30000}},
                                                                 {{10, 70000, 20}, {10, 20}},
                                                                 {{65000, 535}, {65535}}};
  // A chunk holds up to 65535 vertices and entries are not split: 30000 + 30000 fit, a third does
  // not. An entry of 70000 fits nowhere and is left out, and its neighbours of 10 and 20 stay in
  // separate chunks.
  for (const auto& [entries, chunks] : cases) {
    builder.Clear();
    for (int vertices : entries) AddVertices(vertices);
    output->UpdateMesh(builder);
    runtime.Frame(0.1f);
    ASSERT_EQ(output->GetTransform()->ChildCount(), std::ssize(chunks));
    for (int i = 0; i < std::ssize(chunks); ++i) {
      EXPECT_EQ(ChunkMesh(i)->VertexCount(), chunks[i]);
      // Indices restart in each chunk, so the last vertex has the index count - 1.
      EXPECT_EQ(ChunkMesh(i)->Triangles().back(), chunks[i] - 1);
    }
  }
}

TEST_F(Projection, UploadsOnlyTheChangedChannelIfTheVerticesStay) {
  output->SetUseColors(true);
  // Together the entries exceed one chunk, so each gets its own. Only the second is updated below,
  // and the first must keep its old colours and UVs.
  AddVertices(40000);
  AddVertices(30000);
  builder.SetKeepColorSnapshots(true);
  EXPECT_THROW(builder.SetKeepUv2Snapshots(true), InvalidOperationError);
  output->UpdateMesh(builder);
  // A channel can be uploaded alone only if its snapshots were already kept during the last full
  // update. That is why UpdateMesh runs again after UV snapshots are switched on.
  EXPECT_THROW(output->ReuploadUv(builder), InvalidOperationError);
  builder.SetKeepUvSnapshots(true);
  output->UpdateMesh(builder);

  output->TintColor = Color::Blue;
  output->UvRegions[1] = {};
  builder.UpdateColors(*builder.CurrentEntry());
  builder.RegenerateUv(*builder.CurrentEntry());
  output->ReuploadColors(builder);
  output->ReuploadUv(builder);
  EXPECT_CLOSE(ChunkMesh(0)->Colors().back(), Color(1, 0.25f, 0.25f));
  // The blended colour (1, 0.25, 0.25) times the blue tint leaves (0, 0, 0.25).
  EXPECT_CLOSE(ChunkMesh(1)->Colors().front(), Color(0, 0, 0.25f));
  EXPECT_CLOSE(ChunkMesh(0)->Uv().back(), Vector2(0.75f, 0.125f));
  EXPECT_CLOSE(ChunkMesh(1)->Uv().front(), Vector2(0.5f, 0.5f));
  AddVertices(10);
  // The new entry has not been through UpdateMesh, so the vertices no longer match the chunks and
  // a colour upload is refused.
  EXPECT_THROW(output->ReuploadColors(builder), InvalidOperationError);
}

TEST_F(Projection, OutputAppliesItsSettingsAndRestoresItsMeshes) {
  Ref<MaterialAtlas> atlas = New<MaterialAtlas>();
  atlas->Material = PlainMaterial();
  Project(Grid(1, 10), 1, 0, 2);
  output->UpdateMesh(builder);
  const Ref<Renderer> renderer = output->Chunks[0]->ChunkRenderer();
  output->SetMaterial(PlainMaterial());
  output->SetAtlas(atlas);
  // Setting an atlas is not enough; its material is used only once the source is switched to it.
  EXPECT_EQ(renderer->SharedMaterial(), output->GetMaterial());
  output->SetMaterialSource(ProjectionMaterial::Atlas);
  output->SetReceiveShadows(false);
  output->SetChunksEditable(false);
  EXPECT_EQ(renderer->SharedMaterial(), atlas->Material);
  EXPECT_EQ(renderer->GetGameObject()->HideFlags, 8);

  Ref<ProjectionOutputComponent> copy = Object::Instantiate(output);
  ASSERT_EQ(copy->Chunks.size(), 1u);
  // The copy takes over the settings but no builder, and its chunks have renderers of their own.
  EXPECT_FALSE(copy->IsInUse() || copy->ReceiveShadows() || copy->OwnsRenderer(renderer));
  EXPECT_EQ(copy->Preset(), ChannelPreset::Custom);
  EXPECT_EQ(copy->GetUvRegions(), &atlas->UvRegions);
  EXPECT_EQ(copy->Chunks[0]->GetMesh()->Vertices(), builder.Vertices);
}

TEST_F(Projection, EntryFollowsItsProjector) {
  Ref<ProjectorComponent> projector =
      output->GetGameObject()->Child("Group")->Child("Projector")->AddComponent<ProjectorComponent>();
  EXPECT_EQ(projector->FindOutput(), output);
  const ProjectorEntry entry(projector);
  projector->GetTransform()->SetPosition({1, 2, 3});
  projector->GetTransform()->SetLocalScale({2, -4, 6});
  // The box hangs from the projector's position: the centre is at y = 2 - 4 / 2 = 0. A negative
  // scale counts by its size.
  EXPECT_EQ(entry.GetBounds(), Bounds({1, 0, 3}, {2, 4, 6}));
  projector->GetTransform()->SetRotation(ProjectionRotation::Look(Vector3::Forward, Vector3::Up));
  // Looking along z, the box extends forward instead of down, so its centre is at z = 3 + 2 = 5.
  EXPECT_CLOSE(projector->GetBounds().Center, Vector3(1, 2, 5));
}

TEST_F(SkinnedProjection, IsClippedInTheCurrentPoseAndFollowsTheBones) {
  output->GetTransform()->SetPosition({0, 7, 0});
  // The bones move before the mesh is added. In its bind pose the cloth spans -2 to 2 and would
  // miss the box at x = 10.
  for (const Ref<Transform>& bone : bones) bone->SetPosition({10, 0, 0});
  Begin(10, 0, 2);
  builder.AddSkinnedMesh(cloth, bones, 2, AsItIs, AsItIs);
  SkinnedTriangleClipper().Clip(builder);
  builder.PushAlongNormals();
  output->UpdateMesh(builder);
  EXPECT_NEAR(Area(), 4, 1e-4);

  // Raising the right bone by 4 m over a width of 4 m gives a slope of 1 that starts at x = 8. The
  // 0.5 is the push along the normals, and 7 is the height of the output.
  bones[1]->Translate({0, 4, 0});
  Ref<Mesh> posed = New<Mesh>();
  output->Chunks[0]->GetComponent<SkinnedMeshRenderer>()->BakeMesh(posed);
  ASSERT_GE(posed->VertexCount(), 4);
  for (const Vector3& vertex : posed->Vertices())
    EXPECT_NEAR(vertex.Y + 7, 0.5f + (vertex.X - 8), 1e-4);  // on the slope
  EXPECT_NEAR(posed->Bounds().Min().X, 9, 1e-4);
}

TEST_F(SkinnedProjection, CopyHasItsOwnMesh) {
  Begin(0, 0, 2);
  builder.AddSkinnedMesh(cloth, bones, 2, AsItIs, AsItIs);
  output->UpdateMesh(builder);
  const Ref<SkinnedProjectionOutputComponent> copy = Object::Instantiate(output);
  // Updating the copy with an empty builder would also clear the original if both used one mesh.
  ProjectedSkinnedMeshBuilder nothing{copy};
  copy->UpdateMesh(nothing);
  EXPECT_EQ(ChunkMesh()->VertexCount(), 4);
}

TEST_F(SkinnedProjection, KeepsTheRequestedNumberOfBones) {
  QualitySettings::SkinWeights = 255;
  // Kept weights are scaled to add up to 1: with two, 0.6 and 0.2 become 0.75 and 0.25. Mode 0
  // keeps all of them under the quality setting above.
  const std::pair<int, std::array<float, 4>> cases[] = {
      {1, {1}}, {2, {0.75f, 0.25f}}, {4, {0.6f, 0.2f, 0.2f}}, {0, {0.6f, 0.2f, 0.2f}}};
  for (const auto& [mode, weights] : cases) {
    Begin(0, 0, 2);
    builder.AddSkinnedMesh(cloth, bones, mode, AsItIs, AsItIs);
    for (int k = 0; k < 4; ++k) EXPECT_FLOAT_EQ(builder.BoneWeights.back().Weights[k], weights[k]) << mode;
    EXPECT_EQ(builder.BoneWeights.back().Indices[0], builder.CurrentEntry()->BoneEnd);
  }
  // Four entries with two bones each make 8. After one is removed, later bone indices move down by
  // 2, and the last entry owns bones 4 and 5. Its unused fourth weight still points to the first
  // of them.
  builder.RemoveEntry(*builder.Entries()[1]);
  EXPECT_EQ(builder.Bones.size(), 6u);
  EXPECT_EQ(builder.CurrentEntry()->BoneStart, 4);
  EXPECT_EQ(builder.BoneWeights.back().Indices, (std::array{5, 5, 5, 4}));

  // Bone 7 occurs on both sides and is merged: 0.6 x 0.75 + 0.2 x 0.25 = 0.5. Bones 1 and 2 follow
  // with 0.3 and 0.2, so the order is by weight.
  const BoneWeight blend =
      SkinnedTriangleClipper::BlendBoneWeights({{0.6f, 0.4f}, {7, 1}}, {{0.8f, 0.2f}, {2, 7}}, 0.25f);
  EXPECT_EQ(std::vector(blend.Indices.begin(), blend.Indices.begin() + 3), (std::vector{7, 1, 2}));
  EXPECT_FLOAT_EQ(blend.Weights[0], 0.5f);
}

TEST_F(SkinnedProjection, FailedMeshIsRemovedWithItsEntryAndReplacedByAPlaceholder) {
  auto entry = Begin(0, 0, 2);
  EXPECT_THROW(builder.AddSkinnedMesh(cloth, {bones[0]}, 4, AsItIs, AsItIs), SizeMismatchError);
  // The third vertex refers to bone 9, but there are only two bones.
  cloth->SetBoneWeights({{{1}}, {{1}}, {{1}, {9}}, {{1}}});
  EXPECT_THROW(builder.AddSkinnedMesh(cloth, bones, 4, AsItIs, AsItIs), IndexError);
  builder.RemoveEntry(*entry);
  EXPECT_TRUE(builder.Vertices.empty() && builder.Bones.empty());
  output->UpdateMesh(builder);
  // Even without entries the skinned chunk gets a mesh of one vertex, bound to the chunk's own
  // transform.
  EXPECT_EQ(ChunkMesh()->VertexCount(), 1);
  EXPECT_EQ(output->Chunks[0]->GetComponent<SkinnedMeshRenderer>()->Bones,
            std::vector{output->Chunks[0]->GetTransform()});
}

TEST(MeshMath, SegmentsCrossOverlapOrMiss) {
  const struct {
    Vector3 B1, B2;
    std::optional<Vector3> Point;
    bool IsSingle = false;
  } cases[] = {{{0, 2, 0}, {2, 0, 0}, Vector3(1, 1, 0), true},
               {{0, 2, 1}, {2, 0, 1}, {}},
               {{1, 1, 0}, {3, 3, 0}, Vector3(1, 1, 0)},
               {{-1, -1, 0}, {3, 3, 0}, Vector3::Zero},
               {{3, 3, 0}, {4, 4, 0}, {}},
               {{0, 1, 0}, {1, 2, 0}, {}},
               {{2, 2, 0}, {2, 2, 0}, Vector3(2, 2, 0), true}};
  for (float length : {1.0f, 5.0f, 20.0f, 100.0f}) {  // rounding errors grow with the distance
    const Vector3 way = Vector3(33, 21, 13).Normalized(), end = way * length;
    Vector3 point;
    EXPECT_TRUE(MeshMath::IntersectSegments({}, end, way * 0.3f, way * 0.3f + end, point)) << length;
  }
  for (int i = 0; i < 100; ++i) {
    const Vector3 crossing = Random::InsideUnitSphere() * 10, way = Random::OnUnitSphere(),
                  other = Random::OnUnitSphere();
    // A shift of 1 cm at right angles to both segments must already count as a miss.
    const Vector3 aside = Vector3::Cross(way, other).Normalized() * 0.01f;
    Vector3 point;
    auto cross = [&](const Vector3& shift) {
      const Vector3 b = crossing + shift;
      return MeshMath::IntersectSegments(crossing - way, crossing + way * 3, b - other, b + other * 2, point);
    };
    EXPECT_FALSE(cross(aside));
    EXPECT_TRUE(cross({}));
    EXPECT_CLOSE(point, crossing);
  }
  // The first segment runs from the origin to (2, 2, 0). For an overlap, the point is the shared
  // one nearest its start and is not marked as single. A miss sets the point to zero.
  for (const auto& each : cases) {
    Vector3 point;
    bool isSingle;
    EXPECT_EQ(MeshMath::IntersectSegments({}, {2, 2, 0}, each.B1, each.B2, point, isSingle), each.Point.has_value())
        << &each - cases;
    EXPECT_EQ(point, each.Point.value_or(Vector3::Zero));
    EXPECT_EQ(isSingle, each.IsSingle);
  }
  EXPECT_TRUE(MeshMath::NearlyEqual(1000, 1000.5f, {0, 0.001f}));
  // The absolute and relative tolerances are not added: each allows about 1 here, so a difference
  // of 1.5 is too large.
  EXPECT_FALSE(MeshMath::NearlyEqual(1000, 1001.5f, {1, 0.001f}));
  EXPECT_NEAR(MeshMath::Determinant(Matrix4x4::TRS({1, 2, 3}, Quaternion::Euler(10, 20, 30), {2, -3, 4})), -24, 1e-4);
  // The normal has length 2, so it must be normalized before reflecting.
  EXPECT_EQ(VectorCompare::Reflect({1, -1, 0}, {0, 2, 0}), Vector3(1, 1, 0));
}

TEST_F(Projection, MeshesAreCombinedWithAllChannels) {
  Ref<Mesh> coloured = Grid(1, 2);
  coloured->SetColors(std::vector(4, Color::Red));
  // The empty instance in the middle is skipped, so vertex 4 is the first of the coloured mesh.
  // That mesh is doubled to 4 x 4 = 16 and turned to face left.
  const MeshCombineInstance instances[] = {
      {Grid(1, 2)}, {}, {coloured, 0, Matrix4x4::TRS({0, 5, 0}, Quaternion::Euler(0, 0, 90), {2, 2, 2})}};
  const Ref<Mesh> mesh = ProjectionMeshCombiner::Combine(instances);
  EXPECT_NEAR(AreaSeenFrom(Vector3::Up, mesh->Vertices(), mesh->Triangles()), 4, 1e-4);
  EXPECT_NEAR(AreaSeenFrom(Vector3::Left, mesh->Vertices(), mesh->Triangles()), 16, 1e-4);
  EXPECT_CLOSE(mesh->Normals().at(4), Vector3::Left);
  EXPECT_CLOSE(mesh->Tangents().at(4), Vector4(0, 1, 0, 1));
  // As soon as one mesh has colours, the vertices of a mesh without them are filled with
  // Color::Clear.
  EXPECT_EQ(std::pair(mesh->Colors().at(3), mesh->Colors().at(4)), std::pair(Color::Clear, Color::Red));
}
