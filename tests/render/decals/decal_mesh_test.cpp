/*
 * Covers two stages in the life of a decal: building its mesh and removing it when it is old or
 * surplus. The DecalMesh tests fill a request, let the generator project it onto walls, and
 * measure the area, bounds and texture coordinates of the result. The DecalAges tests add decals
 * through two ageing objects, one limited to 2 shots and one to 1 mark, which share a single list
 * of entries.
 */
#include "platform/graphics/camera.h"
#include "platform/machine/testing.h"
#include "render/decals/decal_ageing.h"
#include "render/decals/decal_mesh_generator.h"
#include "render/scenery.h"

using namespace test;

namespace {

class DecalMesh : public testing::Test {
 protected:
  Runtime runtime;
  DecalMeshGenerator generator;
  // The size is half the side of the square: 1 gives a decal of 2 by 2 m with an area of 4.
  DecalRequest request{.Position = {2, -2, 0}, .Direction = Vector3::Forward, .Size = 1, .MaxDistance = 100};
  Ref<Mesh> mesh;

  float Area(const Vector3& side) const { return AreaSeenFrom(side, mesh->Vertices(), mesh->Triangles()); }
};

class DecalAges : public testing::Test {
 protected:
  Runtime runtime;
  DecalEntries entries;
  Ref<GameObject> parent = GameObject::Create("Owner");
  DecalAgeing shots{parent, 2, 0.5f, entries};
  ImpactMarkAgeing marks{parent, 1, 1, entries};

  Ref<GameObject> Shoot(float lifetime = 20) {
    shots.Add(Grid(1, 1), PlainMaterial(), Color::Red, lifetime);
    return entries.back().Object;
  }
  Ref<GameObject> Mark(float lifetime = 100) { return marks.Add(Grid(1, 1), PlainMaterial(), Color::Red, lifetime); }
  static int QueueOf(const Ref<GameObject>& decal) {
    return decal->GetComponent<Renderer>()->SharedMaterial()->RenderQueue();
  }
};

}  // namespace

TEST_F(DecalMesh, IsASquareAroundTheHit) {
  Wall({0, 0, 10});
  request.Position = {2, -2.5f, 0};
  ASSERT_TRUE(generator.TryBuild(request, mesh));
  EXPECT_EQ(mesh->VertexCount(), 4);
  EXPECT_NEAR(Area(Vector3::Back), 4, 1e-4);
  EXPECT_CLOSE(mesh->Bounds().Min(), Vector3(1, -3.5f, 10));
  EXPECT_CLOSE(mesh->Bounds().Max(), Vector3(3, -1.5f, 10));
  for (int i = 0; i < 4; ++i) {
    // The build has filled in the hit of the request. Dividing by 2.2 instead of 2 leaves a
    // margin: a corner 1 m from the hit gets 1 / 2.2 + 0.5 = 0.9545, not 1.
    EXPECT_CLOSE(mesh->Uv()[i], Vector2(mesh->Vertices()[i] - request.Hit.Point) / 2.2f + Vector2(0.5f, 0.5f));
    EXPECT_CLOSE(mesh->Tangents()[i], Vector4(1, 0, 0, -1));
    EXPECT_CLOSE(mesh->Normals()[i], Vector3::Back);
  }
}

TEST_F(DecalMesh, IsCompleteOnAScaledWall) {
  const Ref<MeshRenderer> wall = Wall({0, 0, 10});
  // The grid is 100 wide and shrinks to 10 m at a scale of 0.1, with cells of 0.5 m. The decal
  // therefore has to be joined from many small triangles.
  const Ref<Mesh> fine = Grid(20, 100);
  wall->GetTransform()->SetLocalScale(Vector3::One * 0.1f);
  wall->GetComponent<MeshFilter>()->SetSharedMesh(fine);
  wall->GetComponent<MeshCollider>()->SharedMesh = fine;
  ASSERT_TRUE(generator.TryBuild(request, mesh));
  EXPECT_NEAR(Area(Vector3::Back), 4, 1e-3);
}

TEST_F(DecalMesh, UsesTheTileOfItsSurface) {
  // The kind loses its fraction and selects an entry here: 1.7 becomes 1 and gives tile 3, which
  // is column 1 of the lower row. Kind 2 gives tile 5, which wraps around the 4 tiles to tile 1,
  // in the upper row. Kinds 9 and -1 lie outside the list and get tile 0.
  const std::array tiles{0, 3, 5, 0, 0};
  const struct {
    float Kind;
    Vector2 Min;
  } cases[] = {{1.7f, {0.5227f, 0.0227f}},
               {2, {0.5227f, 0.5227f}},
               {0, {0.0227f, 0.5227f}},
               {9, {0.0227f, 0.5227f}},
               {-1, {0.0227f, 0.5227f}}};
  request.AtlasColumns = request.AtlasRows = 2;
  request.SurfaceTiles = tiles;
  for (const auto& [kind, min] : cases) {
    Ref<MeshRenderer> wall = Wall({0, 0, 10});
    wall->SharedMaterial()->SetFloat(MeshDataCache::ValueProperty, kind);
    ASSERT_TRUE(generator.TryBuild(request, mesh));
    EXPECT_CLOSE(RangeOf(mesh->Uv()).first, min);
    EXPECT_CLOSE(RangeOf(mesh->Uv()).second, min + Vector2(0.4545f, 0.4545f));
    // The wall must go at once, or the next case would find two walls in the same place.
    Object::DestroyImmediate(wall->GetGameObject());
  }
  EXPECT_CLOSE(DecalUvMapper::TileOffset(3, 2, 4), Vector2(0, -0.25f));
}

TEST_F(DecalMesh, ContinuesAroundCornersUpToItsDepth) {
  Wall({0, 0, 10});
  Wall({0, -2.5f, 5}, {});  // a floor that the ray only touches
  request.Direction = Vector3(0, -0.01f, 1).Normalized();
  ASSERT_TRUE(generator.TryBuild(request, mesh));
  // The whole 2 by 2 m square stays on the wall. On the floor the decal is 2 m wide but reaches
  // back just 1 m, from z = 10 to 9, hence the area of 2.
  EXPECT_NEAR(Area(Vector3::Back), 4, 1e-3);
  EXPECT_NEAR(Area(Vector3::Up), 2, 1e-3);
  EXPECT_NEAR(mesh->Bounds().Min().Z, 9, 1e-4);
}

TEST_F(DecalMesh, IsRotatedByItsUpVectorAndEndsAtTheSurfacesEdge) {
  Wall({0, 0, 10});
  // The wall ends at x = 5, so the ray hits just inside its edge and half of the square, an area
  // of 2, is cut off. Turned by 45 degrees, the square has a corner sqrt(2) above the hit.
  request.Position = {5 - 1e-3f, 0, 0};
  request.Up = {1, 1, 0};
  ASSERT_TRUE(generator.TryBuild(request, mesh));
  EXPECT_NEAR(Area(Vector3::Back), 2, 0.01);
  EXPECT_NEAR(mesh->Bounds().Max().Y, std::sqrt(2), 1e-3);
}

TEST_F(DecalMesh, NeedsAReceiverOnItsLayerWithinReach) {
  // Each entry breaks one condition and leaves the others intact, so a failure points at a single
  // rule. The last one puts the wall at 101 m, just past the maximum distance of 100.
  const std::function<void(MeshRenderer&)> spoilers[] = {
      [](MeshRenderer& wall) { wall.GetGameObject()->Layer = 11; },
      [](MeshRenderer& wall) { wall.GetGameObject()->Tag = DecalProjector::SkipTag; },
      [](MeshRenderer& wall) { wall.GetComponent<DecalReceiver>()->Renderer = nullptr; },
      [](MeshRenderer& wall) { Object::DestroyImmediate(wall.GetComponent<DecalReceiver>()); },
      [](MeshRenderer& wall) {
        wall.GetComponent<MeshFilter>()->SharedMesh()->SetNormals(std::vector(4, Vector3::Down));
      },
      [](MeshRenderer& wall) { wall.GetTransform()->SetPosition({0, 0, 101}); },
  };
  for (const auto& spoil : spoilers) {
    Ref<MeshRenderer> wall = Wall({0, 0, 10});
    spoil(*wall);
    EXPECT_FALSE(generator.TryBuild(request, mesh)) << &spoil - spoilers;
    EXPECT_FALSE(mesh);
    Object::DestroyImmediate(wall->GetGameObject());
  }
}

TEST_F(DecalMesh, StretchesTheTextureOnlyOnSteepSurfaces) {
  request.AtlasColumns = 0;  // treated as 1
  // The limit lies between the slopes 0.39 and 0.5. Below it x stays 0.5; above it x grows by 0.3
  // to 0.8, which moves U from 0.727 to 0.864.
  for (const auto& [slope, x] : {std::pair(0.39f, 0.5f), std::pair(0.5f, 0.5f + 0.5f * 0.6f)}) {
    DecalMeshBuilder surface;
    surface.AppendVertex({{0.5f, 0, 1}, {slope, 0, -1}});
    DecalUvMapper().MapUvs(surface, request);
    EXPECT_CLOSE(surface.Uv.at(0), Vector2(x / 2.2f + 0.5f, 0.5f));
  }
}

TEST_F(DecalMesh, AreaOfThinTrianglesIsExact) {
  // The third point lies between the other two, so the true area is 0. A NaN caused by rounding
  // would fail this check as well.
  for (int i = 0; i < 500; ++i) {
    const Vector3 a = Random::InsideUnitSphere(), b = Random::InsideUnitSphere();
    ASSERT_NEAR(DecalUvMapper::TriangleArea(a, b, Vector3::Lerp(a, b, Random::Value())), 0, 0.01);
  }
  EXPECT_FLOAT_EQ(DecalUvMapper::TriangleArea({}, {3, 0, 0}, {0, 4, 0}), 6);
  // The test is a coarse one: the corners are at most 3 from the centre of the triangle, and the
  // sphere adds 1. A distance of 3.9 therefore counts as near and 4.1 does not, although neither
  // sphere touches the triangle.
  EXPECT_TRUE(DecalProjector::TriangleNearSphere({-3, 0, 0}, {3, 0, 0}, {}, {0, 3.9f, 0}, 1));
  EXPECT_FALSE(DecalProjector::TriangleNearSphere({-3, 0, 0}, {3, 0, 0}, {}, {0, 4.1f, 0}, 1));
}

TEST_F(DecalMesh, TestPainterCreatesOneDecalForEachClick) {
  Wall({0, 0, 10});
  GameObject::Create("Camera", [](GameObject& object) {
    object.Tag = "MainCamera";
    object.AddComponent<Camera>();
    object.AddComponent<DecalTestPainter>()->Material = PlainMaterial();
  });
  Ref<DecalTestPainter> painter = Object::FindObjectOfType<DecalTestPainter>();
  PressMouse(0);
  runtime.Frame(0.1f);
  EXPECT_EQ(painter->CurrentMesh->VertexCount(), 0);
  ReleaseMouse(0);
  runtime.Frame(0.1f);
  EXPECT_CLOSE(painter->Filter->SharedMesh()->Bounds().Center, Vector3(0, 0, 10));
  EXPECT_EQ(painter->MeshRenderer->SharedMaterial()->RenderQueue(), 2002);
}

TEST_F(DecalAges, ExpiredDecalsReleaseTheirMeshesAndMaterials) {
  runtime.Advance(30, 0.25f);
  // Taken before the shot, so that equal counts at the end prove that its mesh and material were
  // released.
  const std::size_t meshes = LiveObjects<Mesh>(), materials = LiveObjects<Material>();
  EXPECT_CLOSE(Vector4(Shoot()->GetComponent<MeshFilter>()->SharedMesh()->Colors().at(3)), Vector4(1, 0, 0, 0.004f));
  runtime.Advance(12, 0.25f);
  shots.Update();
  EXPECT_EQ(shots.Count(), 1);
  runtime.Frame(0.25f);
  shots.Update();
  runtime.Advance(0.5f, 0.25f);
  EXPECT_EQ(parent->GetTransform()->ChildCount(), 0);
  EXPECT_EQ(LiveObjects<Mesh>(), meshes);
  EXPECT_EQ(LiveObjects<Material>(), materials);
}

TEST_F(DecalAges, EachKindRemovesItsOldestAndNewerDecalsAreOnTop) {
  Ref<GameObject> mark = Mark(), first = Shoot(), second = Shoot();
  Shoot();
  Ref<GameObject> fourth = Shoot(), lastMark = Mark();
  runtime.Frame(0.1f);
  EXPECT_FALSE(first);
  // Shots and marks draw their queue numbers from one sequence, so a later decal covers an earlier
  // one of either kind. The gap at 2202 belongs to the third shot.
  EXPECT_EQ((std::array{QueueOf(mark), QueueOf(second), QueueOf(fourth), QueueOf(lastMark)}),
            (std::array{2200, 2201, 2203, 2204}));

  Object::DestroyImmediate(second);
  marks.Remove(mark);
  runtime.Frame(0.1f);
  EXPECT_FALSE(mark);
  EXPECT_EQ(std::pair(shots.Count(), marks.Count()), std::pair(2, 1));
  EXPECT_EQ(DecalAgeing(parent, 600, 1, entries).MaxCount, 500);
}

TEST_F(DecalAges, ExpiredMarksMakeRoomForNewOnes) {
  // Expired marks must not count towards the limit of 1. If these three did, adding the second new
  // mark would push out the older one.
  for (int i = 0; i < 3; ++i) {
    Mark(0);
    runtime.Advance(3, 0.25f);
    shots.Update();
  }
  Ref<GameObject> older = Mark();
  Mark();
  runtime.Frame(0.1f);
  EXPECT_TRUE(older);
}
