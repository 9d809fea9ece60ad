/*
 * Checks painting on textures, from a single stamp up to a search of the whole scene. A
 * TextureStamp blends a brush into the pixels that its matrix covers. A MeshTriangleTree finds
 * where a ray, segment or sphere meets a mesh, and a PaintSurface uses such hits to place stamps
 * on its target textures. Most of these tests start with a white texture and compare the rectangle
 * of changed pixels. The previews at the end show a stamp through a camera and must leave the
 * texture alone.
 */
#include "extras/render/decals/paint/paint_preview.h"
#include "extras/render/decals/paint/paint_surface.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "platform/machine/testing.h"
#include "platform/picture/screen_picture.h"
#include "render/scenery.h"

using namespace test;

namespace {

class Painting : public testing::Test {
 protected:
  static Ref<Texture2D> Filled(const Color& color, int size = 16, TextureFormat format = TextureFormat::RGBA32) {
    Ref<Texture2D> texture = PaintUtil::CreateTexture(size, size, format, false);
    PaintUtil::Fill(texture, color, false);
    return texture;
  }
  /// Returns the rectangle around all pixels that are not white.
  static PixelRect Painted(const Texture2D& texture) {
    PixelRect rect;
    for (int x = 0; x < texture.Width(); ++x) {
      for (int y = 0; y < texture.Height(); ++y) {
        if (texture.GetPixel(x, y) != Color::White) rect.EncapsulatePixel(x, y);
      }
    }
    return rect;
  }
  static PixelRect Painted(const PaintSurface& surface, int target = 0) {
    return Painted(*surface.Targets.at(target).PaintTexture.Texture);
  }
  // A rectangle holds the lowest and highest X, then the same for Y, and the highest value is
  // itself outside. Around(10, 4) thus means the pixels 9 and 10 by 3 and 4, which is what the dot
  // of 2 by 2 covers.
  static PixelRect Around(int x, int y) { return {x - 1, x + 1, y - 1, y + 1}; }

  /// Creates a floor of 8 m with 2 pixels for each metre.
  static Ref<PaintSurface> Floor(float height, const std::function<void(PaintSurface&)>& setUp = {}) {
    Ref<GameObject> object = Shown(Grid(4, 8), {0, height, 0})->GetGameObject();
    // The object stays inactive until its target and the settings of the caller are in place, so
    // the surface does not start half configured. A point at x lands on pixel 2 * x + 8, and z
    // works the same way.
    object->SetActive(false);
    Ref<PaintSurface> surface = object->AddComponent<PaintSurface>();
    surface->AddTarget() = {.CreateTexture = true, .Width = 16, .Height = 16};
    if (setUp) setUp(*surface);
    object->SetActive(true);
    return surface;
  }

  Runtime runtime;
  TextureStamp dot{.Size = {2, 2}, .Tint = Color::Red};
};

}  // namespace

TEST_F(Painting, EachBlendModeUsesItsFormula) {
  const Color old(0.2f, 0.4f, 0.6f, 0.4f);
  const struct {
    StampBlend Mode;
    Color Result;
  } cases[] = {
      // The paint is (0.8, 0.2, 0, 0.2).
      {StampBlend::Over, {0.431f, 0.323f, 0.369f, 0.52f}}, {StampBlend::OverKeepAlpha, {0.431f, 0.323f, 0.369f, 0.4f}},
      {StampBlend::EraseAlpha, {0.2f, 0.4f, 0.6f, 0.2f}},  {StampBlend::Add, {1, 0.6f, 0.6f, 0.6f}},
      {StampBlend::Subtract, {0, 0.2f, 0.6f, 0.2f}},       {StampBlend::Normal, {0.65f, 0.45f, 0.974f, 0.65f}},
      {StampBlend::Lerp, {0.32f, 0.36f, 0.48f, 0.42f}},    {static_cast<StampBlend>(7), old},
  };
  for (const auto& [mode, result] : cases) {
    Ref<Texture2D> texture = Filled(old);
    // The colour is pattern times tint: (0.8, 0.2, 1) * (1, 1, 0) = (0.8, 0.2, 0). The alpha is
    // brush times strength: 0.4 * 0.5 = 0.2. Over then gives an alpha of 0.2 + 0.4 * 0.8 = 0.52
    // and a red of (0.8 * 0.2 + 0.2 * 0.4 * 0.8) / 0.52 = 0.431. A mode outside the enum changes
    // nothing.
    TextureStamp stamp{.Strength = 0.5f,
                       .BlendMode = mode,
                       .Brush = Filled({1, 1, 1, 0.4f}),
                       .Tint = {1, 1, 0, 1},
                       .Pattern = Filled({0.8f, 0.2f, 1, 1})};
    if (mode == StampBlend::Normal) stamp.Pattern = Filled({0.9f, 0.1f, 1, 1});
    // The stamp covers the pixels 0 to 3, so pixel 4 is the first that must keep its old colour.
    stamp.Stamp(*texture, Matrix3x3::Scale(4, 4));
    EXPECT_CLOSE(texture->GetPixel(1, 1), result) << static_cast<int>(mode);
    EXPECT_CLOSE(texture->GetPixel(4, 1), old);
  }
}

TEST_F(Painting, AMaskTiltsNormalsAndAPatternTilesTheTarget) {
  Ref<Texture2D> normals = Filled({0.5f, 0.5f, 1, 1});
  TextureStamp{.BlendMode = StampBlend::Normal,
               .Brush = Filled({0, 0, 0, 0.6f}, 2, TextureFormat::Alpha8),
               .NormalOffset = {1, 0}}
      .Stamp(*normals, Matrix3x3::Scale(4, 4));
  // A tilt of 0.6 in X leaves sqrt(1 - 0.36) = 0.8 for Z. Stored as half the value plus 0.5, these
  // become 0.8 and 0.9, apart from rounding to 8 bits.
  EXPECT_CLOSE(normals->GetPixel(2, 2), Color(0.802f, 0.502f, 0.898f, 0.802f));

  Ref<Texture2D> target = Filled(Color::White), stripes = Filled(Color::White, 2);
  for (int y : {0, 1}) stripes->SetPixel(0, y, Color::Black);
  TextureStamp{.Pattern = stripes}.Stamp(*target, Matrix3x3::Scale(16, 16));
  // The pattern fits twice into the 16 pixels, so each of its columns is 4 pixels wide and the
  // samples lie in the middle of the columns.
  for (int x : {2, 6, 10, 14}) EXPECT_CLOSE(target->GetPixel(x, 3), x % 8 == 2 ? Color::Black : Color::White) << x;
}

TEST_F(Painting, AStampCoversItsRectangleWithinTheTexture) {
  // Both callbacks add to the same counter: a stamp that runs gives 2, a refused one 0.
  int calls = 0;
  *TextureStamp::BeforeStamp = *TextureStamp::AfterStamp =
      TextureStamp::Callback([&](Texture2D&, const PixelRect&) { ++calls; });
  // A size of 10 by 4 around (8, 8) covers X 3 to 13 and Y 6 to 10; a quarter turn swaps the
  // sides. At the corner (0, 15) the part outside the texture is cut off. A stamp far away paints
  // nothing but still runs its callbacks, whereas a width of 0 or a position of NaN is refused
  // before them.
  const struct {
    Vector2 Position, Size;
    float Rotation;
    PixelRect Expected;
    int Calls = 2;
  } cases[] = {{{8, 8}, {10, 4}, 0, {3, 13, 6, 10}}, {{8.5f, 8.5f}, {10, 4}, Mathf::Pi / 2, {7, 11, 4, 14}},
               {{0, 15}, {4, 4}, 0, {0, 2, 13, 16}}, {{1e6f, 8}, {4, 4}, 0, {}},
               {{8, 8}, {0, 4}, 0, {}, 0},           {{NAN, 8}, {4, 4}, 0, {}, 0}};
  for (const auto& each : cases) {
    Ref<Texture2D> texture = Filled(Color::White);
    calls = 0;
    dot.Stamp(*texture, PaintUtil::StampTransform(each.Position, each.Size, each.Rotation));
    EXPECT_EQ(Painted(*texture), each.Expected) << &each - cases;
    EXPECT_EQ(calls, each.Calls);
  }
}

TEST_F(Painting, CalculatesStampTransformsAndPixels) {
  const Matrix3x3 turn = PaintUtil::StampTransform({3, 4}, {2, 5}, 0.7f);
  EXPECT_CLOSE(turn.Inverse().MultiplyPoint(turn.MultiplyPoint(0.3f, 0.9f)), Vector2(0.3f, 0.9f));
  EXPECT_CLOSE(Matrix3x3::Rotate(Mathf::Pi / 2).MultiplyPoint(1, 0), Vector2(0, -1));
  // A matrix that cannot be inverted yields one that leaves points unchanged.
  EXPECT_CLOSE(Matrix3x3::Scale(0, 1).Inverse().MultiplyPoint(2, 3), Vector2(2, 3));
  // The rectangles share just the border at 5, which belongs to the second one.
  EXPECT_FALSE((PixelRect{0, 5, 0, 5}.Overlaps({5, 9, 0, 5})));
  EXPECT_TRUE((PixelRect{0, 5, 0, 5}.Overlaps({4, 9, 0, 5})));
  // Coordinates wrap around, so 1 becomes 0 and -0.25 becomes 0.75 * 512 = 384. Halves are rounded
  // to the even pixel: 0.5 to 0, but 1.5 to 2. The value 0.9995 * 512 = 511.7 stays at the last
  // pixel, 511, and NaN falls back to 0.
  for (auto [u, pixel] :
       {std::pair(1.0f, 0), {0.9995f, 511}, {0.5f / 512, 0}, {1.5f / 512, 2}, {-0.25f, 384}, {NAN, 0}}) {
    EXPECT_EQ(PaintUtil::UvToPixel({u, 0}, Vector2::One, {}, 512, 512).X, pixel) << u;
  }
  EXPECT_EQ(PaintUtil::Approach(0, 10, 0, 1, 3), 3);
  EXPECT_EQ(PaintUtil::Approach(9, 10, 0, 1, 3), 10);
  // The exponential part covers 10 * (1 - 1 / e) = 6.3212 and a constant step adds 1.
  EXPECT_CLOSE(PaintUtil::ApproachVector({}, {0, 10, 0}, 1, 1, 1), Vector3(0, 7.3212f, 0));
  // Layers wrap at 32, so 33 is tested as bit 1, which has the value 2.
  EXPECT_TRUE(PaintUtil::LayerInMask(33, 2));
  Rect area(0, 0, 100, 20);
  // The call returns the right part and shrinks the area itself to the left part, 50 - 5 = 45
  // wide. That is why the vertical split below yields a width of 45.
  EXPECT_EQ(PaintUtil::SplitHorizontal(area, 5), Rect(55, 0, 45, 20));
  EXPECT_EQ(PaintUtil::SplitVertical(area, 1), Rect(0, 11, 45, 9));
}

TEST_F(Painting, TreeFindsTheSameTrianglesAsASearchOfAll) {
  Ref<Mesh> hills = Grid(12, 6);
  std::vector<Vector3> vertices = hills->Vertices();
  for (Vector3& vertex : vertices) vertex.Y = Random::Value();
  hills->SetVertices(vertices);
  MeshTriangleTree tree;
  tree.Build(hills, 5, false);
  ASSERT_EQ(tree.Triangles.size(), 288u);
  // A node is split exactly when it holds more than four triangles.
  for (const MeshTreeNode& node : tree.Nodes) EXPECT_EQ(node.HasChildren, node.Count > 4);

  for (int i = 0; i < 100; ++i) {
    const Vector3 start = Random::InsideUnitSphere() * 3, end = Random::InsideUnitSphere() * 3;
    std::size_t crossed = 0, below = 0;
    // A hit lies between 0 and 1 along the segment, so 2 stands for no hit. The comparisons below
    // replace an empty result of the tree by the same kind of limit, so that a miss on both sides
    // counts as equal.
    float first = 2, nearest = 2;
    for (const MeshTriangle& triangle : tree.Triangles) {
      Vector3 weights;
      float value;
      if (PaintUtil::IntersectSegmentTriangle(start, end, triangle, weights, value))
        ++crossed, first = std::min(first, value);
      below += PaintUtil::ProjectOntoTriangle(start, triangle, weights, value) && value <= 1;
      // The function returns the squared distance, hence the root.
      nearest = std::min(nearest, std::sqrt(PaintUtil::ClosestPointOnTriangle(start, triangle, weights)));
    }
    EXPECT_EQ(tree.SegmentHits(start, end).size(), crossed);
    EXPECT_EQ(tree.SphereHits(start, 1).size(), below);
    EXPECT_EQ(tree.Raycast(start, end).value_or(SurfaceHit{.Distance = 2}).Distance, first);
    EXPECT_EQ(tree.ClosestPoint(start, 1).value_or(SurfaceHit{.Distance = 1}).Distance, std::min(nearest, 1.0f));
  }
}

TEST_F(Painting, HitsContainBothUvSets) {
  MeshTriangleTree tree;
  Ref<Mesh> floor = Grid(4, 8);
  tree.Build(floor, 0, false);
  // The ray falls from y = 1 to -3 and meets the floor after a quarter of its length. With the
  // floor reaching from -4 to 4, the first coordinates are (1 + 4) / 8 = 0.625 and (-2.5 + 4) / 8
  // = 0.1875.
  const SurfaceHit hit = tree.Raycast({1, 1, -2.5f}, {1, -3, -2.5f}).value();
  EXPECT_EQ(hit.Distance, 0.25f);
  EXPECT_CLOSE(hit.Uv0(), Vector2(0.625f, 0.1875f));
  EXPECT_CLOSE(hit.Uv1(), hit.Uv0() / 2);
  // The point lies 1 m beyond the edge at x = 4. The closest point is on that edge, but a
  // projection onto the floor finds no triangle.
  EXPECT_CLOSE(tree.ClosestPoint({5, 0, 1}, 2).value().Uv0(), Vector2(1, 0.625f));
  EXPECT_FALSE(tree.NearestProjected({5, 0, 1}, 2));

  // Without a second set, the last argument decides: false still fills in coordinates, true leaves
  // them zero.
  floor->SetUv2({});
  tree.Build(floor, 0, false);
  EXPECT_NE(tree.Triangles[0].Uv1B, Vector2::Zero);
  tree.Build(floor, 0, true);
  EXPECT_EQ(tree.Triangles[0].Uv1B, Vector2::Zero);
  floor->SetUv({});
  EXPECT_THROW(tree.Build(floor, 0, true), IndexError);
  // The failed build must not leave the triangles of the previous one behind.
  EXPECT_FALSE(tree.Raycast({1, 1, 0}, {1, -1, 0}));
}

TEST_F(Painting, SurfacesUploadInBatches) {
  Ref<PaintSurface> floor = Floor(0, [](PaintSurface& surface) { surface.ApplyInterval = 1; });
  const Texture2D& texture = *floor->Targets[0].PaintTexture.Texture;
  const TextureSnapshot clean(floor->Targets[0].PaintTexture.Texture);
  runtime.Frame(0.25f);
  const int uploads = texture.ApplyCount();
  // The three strokes fall within the interval of 1 s. Their pixels can be read at once, but the
  // upload waits and then happens once for all of them.
  for (int i = 0; i < 3; ++i) {
    floor->PaintRay(dot, {1, 1, -2}, {1, -1, -2});
    runtime.Frame(0.25f);
  }
  EXPECT_EQ(Painted(*floor), Around(10, 4));
  EXPECT_EQ(texture.ApplyCount(), uploads);
  runtime.Advance(3, 0.25f);
  EXPECT_EQ(texture.ApplyCount(), uploads + 1);
  clean.Restore();
  EXPECT_FALSE(Painted(*floor).HasArea());
}

TEST_F(Painting, TargetsAreSelectedByGroupAndPaintIntoTheirOwnCopies) {
  Ref<Texture2D> shared = Filled(Color::White);
  Ref<PaintSurface> floor = Floor(0, [&](PaintSurface& surface) {
    surface.GetComponent<Renderer>()->SharedMaterial()->SetTexture("_Dirt", shared);
    surface.GetTransform()->SetLocalScale(Vector3::One * 2);
    surface.AddTarget() = {.Layer = 3, .TextureProperty = "_Dirt", .UvChannel = 1, .InstantiateMaterial = true};
  });
  // The point is 1.5 m above the floor, so a reach of 1.4 misses and 1.6 hits. The mask selects
  // the second target, on layer 3. At a scale of 2, x = 4 is 2 on the mesh, which gives 0.75 in
  // the first set, 0.375 in the second, and pixel 6.
  floor->PaintNearest(dot, {4, 1.5f, 0}, 1.4f);
  floor->PaintSphere(dot, {4, 1.5f, 0}, 1.6f, 1 << 3);
  EXPECT_FALSE(Painted(*floor, 0).HasArea());
  EXPECT_EQ(Painted(*floor, 1), Around(6, 4));
  EXPECT_FALSE(Painted(*shared).HasArea());

  PaintTexture texture;
  EXPECT_THROW(texture.SetTexture(Filled({}, 2, TextureFormat::RGBAHalf)), NotSupportedError);
  texture.Set(shared, {0, 1}, {});
  EXPECT_FALSE(texture.Paint(dot, {}));
}

TEST_F(Painting, SceneIsSearchedForTheNearestSurfaceOrForAll) {
  const Vector3 above(0, 5, 0), below(0, -5, 0);
  // PaintRayAll stops at the nearest floor, at height 2, unless the mask leaves out layer 9. The
  // segment paints both floors that it crosses, and the sphere both within 1 m of height 0.4. The
  // point at x = 4.5 is beside the floors, so the nearest edge is painted but a projection finds
  // nothing.
  const struct {
    std::function<void()> Paint;
    std::array<bool, 3> IsPainted;  // for the floors at the heights 1, 2 and 0
  } cases[] = {
      {[&] { PaintSurface::PaintRayAll(dot, above, below); }, {false, true, false}},
      {[&] { PaintSurface::PaintRayAll(dot, above, below, 1); }, {true, false, false}},
      {[&] { PaintSurface::PaintSegmentAll(dot, above, {0, 0.5f, 0}); }, {true, true, false}},
      {[&] { PaintSurface::PaintSphereAll(dot, {0, 0.4f, 0}, 1); }, {true, false, true}},
      {[&] { PaintSurface::PaintNearestAll(dot, {4.5f, 0.9f, 0}, 3); }, {true, false, false}},
      {[&] { PaintSurface::PaintNearestProjectedAll(dot, {4.5f, 0.9f, 0}, 3); }, {}},
      {[&] { PaintSurface::PaintRaycastAll(dot, below, above); }, {false, false, true}},
      {[&] { PaintSurface::PaintRaycastAll(dot, above, below); }, {}},  // the roof blocks the ray
  };
  GameObject::Create("Roof")->AddComponent<BoxCollider>()->Center = Vector3(0, 4, 0);
  for (const auto& each : cases) {
    const std::array floors{Floor(1), Floor(2), Floor(0)};
    floors[1]->GetGameObject()->Layer = 9;
    each.Paint();
    for (int i = 0; i < 3; ++i) {
      EXPECT_EQ(Painted(*floors[i]).HasArea(), each.IsPainted[i]) << &each - cases << ", floor " << i;
      // The search covers the whole scene, so the floors of this case must be out of the way
      // before the next one.
      floors[i]->SetEnabled(false);
    }
  }
}

TEST_F(Painting, RayHasTheSameLengthForScaledSurfaces) {
  const struct {
    float Scale, End;  // `End` is the height at which the ray ends
    bool IsPainted;
  } cases[] = {{2, 1, false}, {2, -1, true}, {0.5f, 1, false}, {0.5f, -1, true}};
  // The end is given in world space: 1 is above the floor and -1 below it, whatever the scale. The
  // second floor at -0.5 would also be crossed, but the ray must stop at the first.
  for (const auto& [scale, end, isPainted] : cases) {
    const Ref<PaintSurface> floor = Floor(0), below = Floor(-0.5f);
    floor->GetTransform()->SetLocalScale(Vector3::One * scale);
    PaintSurface::PaintRayAll(dot, {0, 5, 0}, {0, end, 0});
    EXPECT_EQ(Painted(*floor).HasArea(), isPainted) << scale << " " << end;
    EXPECT_FALSE(Painted(*below).HasArea());
    floor->SetEnabled(false);
    below->SetEnabled(false);
  }
}

TEST_F(Painting, RayThatEndsOnTheSurfaceHitsIt) {
  const Ref<PaintSurface> floor = Floor(0);
  const Ref<BoxCollider> box = floor->GetGameObject()->AddComponent<BoxCollider>();
  box->Center = {0, -0.5f, 0};
  box->Size = {8, 1, 8};
  const Ref<Texture2D> texture = floor->Targets[0].PaintTexture.Texture;
  int missed = 0, misplaced = 0;
  for (float x = -3; x <= 3; ++x) {
    for (float z = -3; z <= 3; ++z) {
      for (float height = 1; height <= 5; ++height) {
        // The end lies exactly on the floor, where a small rounding error could make the hit fall
        // just beyond the ray. Trying 7 * 7 * 5 = 245 starts gives such errors many chances. The
        // end maps to pixel 10.4 by 12.4.
        const Vector3 start(x, height, z), end(1.2f, 0, 2.2f);
        if (!floor->GetTree()->Raycast(start, end)) ++missed;
        PaintUtil::Fill(texture, Color::White, false);
        // The top of the box is at height 0, level with the floor, so the collider stops the
        // longer ray at the same point.
        PaintSurface::PaintRaycastAll(dot, start, end + (end - start) * 0.3f);  // is stopped by the collider
        if (Painted(*texture) != Around(10, 12)) ++misplaced;
      }
    }
  }
  EXPECT_EQ(std::pair(missed, misplaced), std::pair(0, 0));
}

TEST_F(Painting, SkinnedSurfaceIsPaintedWhereItIsHitAtEachScale) {
  for (const Vector3& scale : {Vector3(1, 1, 1), Vector3(2, 2, 2), Vector3(0.5f, 1, 3)}) {
    const Ref<GameObject> object = GameObject::Create("Flag", [&](GameObject& flag) {
      flag.SetActive(false);
      flag.GetTransform()->SetLocalScale(scale);
      const Ref<SkinnedMeshRenderer> skin = flag.AddComponent<SkinnedMeshRenderer>();
      skin->SharedMesh = Grid(4, 8);
      skin->SetSharedMaterial(PlainMaterial());
      flag.AddComponent<PaintSurface>()->AddTarget() = {.CreateTexture = true, .Width = 16, .Height = 16};
    });
    object->SetActive(true);
    const Ref<PaintSurface> surface = object->GetComponent<PaintSurface>();
    const Transform& place = *object->GetTransform();
    // The ray is given in the object's own space and then transformed, so it must reach pixel 2 *
    // 2 + 8 = 12 by 2 * -1 + 8 = 6 even under the uneven scale.
    surface->PaintRay(dot, place.TransformPoint({2, 1, -1}), place.TransformPoint({2, -1, -1}));
    EXPECT_EQ(Painted(*surface), Around(12, 6)) << scale.X;
  }
}

TEST_F(Painting, NearestPointOfATriangleCanBeOnAnyEdge) {
  // The nearest point lies on the long edge from V0 to V2, at 2 / sqrt(17) = 0.485. The edge from
  // V0 to V1 comes no closer than 2.
  const MeshTriangle triangle{.V0 = {0, 0, 0}, .V1 = {1, 0, 0}, .V2 = {-4, 0, 1}};
  Vector3 weights;
  EXPECT_NEAR(std::sqrt(PaintUtil::ClosestPointOnTriangle({-2, 0, 0}, triangle, weights)), 0.485f, 0.001f);
}

TEST_F(Painting, SkinnedSurfacesUpdateWithTheirBonesAtAnInterval) {
  Ref<Transform> bone = GameObject::Create("Bone")->GetTransform();
  Ref<GameObject> object = GameObject::Create("Flag", [&](GameObject& flag) {
    Ref<SkinnedMeshRenderer> skin = flag.AddComponent<SkinnedMeshRenderer>();
    skin->SharedMesh = Grid(1, 8);
    skin->SharedMesh->SetBoneWeights(std::vector(4, BoneWeight{{1}}));
    skin->SharedMesh->SetBindposes({Matrix4x4::Identity});
    skin->Bones = {bone};
    flag.AddComponent<PaintSurface>()->RebuildInterval = 1;
  });
  auto heightAfter = [&](float seconds) {
    // Each call first lifts the bone by 1 and then lets time pass. The second call still sees the
    // old tree at height 1, because the interval of 1 s is not over. The third finds it rebuilt at
    // 3, without ever showing 2.
    bone->Translate(Vector3::Up);
    runtime.Advance(seconds, 0.25f);
    return object->GetComponent<PaintSurface>()->GetTree()->Nodes.at(0).Bounds.Center.Y;
  };
  EXPECT_EQ(heightAfter(0.25f), 1);
  EXPECT_EQ(heightAfter(0.75f), 1);
  EXPECT_EQ(heightAfter(0.5f), 3);
  EXPECT_THROW(MeshTriangleTree().BuildFromObject(object, 0, false), InvalidOperationError);
}

TEST_F(Painting, PreviewsExistWhileTheyAreDrawn) {
  const PreviewPlace place{Grid(1, 1), 2, Shown(nullptr, {1, 2, 3})->GetTransform(), 0.5f};
  auto draw = [&] { TexturePreview::Draw(place, Texture2D::White(), Vector2(2, 2), Vector2::Zero); };
  draw();
  // The preview is drawn twice before the first frame and once before each later one, yet a single
  // pooled object must serve all these calls.
  for (int i = 0; i < 5; ++i) {
    draw();
    runtime.Frame(0.1f);
  }
  ASSERT_EQ(TexturePreview::Pool->size(), 1u);
  Ref<TexturePreview> preview = TexturePreview::Pool->front();
  EXPECT_EQ(preview->GetTransform()->Position(), Vector3(1, 2, 3));
  const Ref<Material> clear = PaintUtil::TransparentMaterial(), material = preview->Material;
  // The place asks for material slot 2, so the slots before it are filled with a transparent
  // material.
  EXPECT_EQ(preview->Renderer->SharedMaterials(), (std::vector{clear, clear, material}));
  EXPECT_EQ(material->GetColor(PaintPreview::TintId).A, 0.5f);
  // A preview outlives one frame without a draw, and then goes together with its material.
  runtime.Frame(0.1f);
  EXPECT_TRUE(preview);
  runtime.Advance(0.2f, 0.1f);
  EXPECT_FALSE(preview);
  EXPECT_FALSE(material);

  StampPreview::Draw(place, Matrix3x3::Translate(2, 3), Vector2::One, Texture2D::White(), Vector2::One, Vector2::Zero);
  EXPECT_EQ(StampPreview::Pool->at(0)->Material->GetMatrix(StampPreview::StampMatrixId).GetColumn(2),
            Vector4(2, 3, 1, 0));
  StampPreview::ReleaseAll();
  StampPreview::PurgeIdle();
  EXPECT_FALSE(Object::FindObjectOfType<StampPreview>());
}

TEST_F(Painting, PreviewsShowTheTextureOrTheStamp) {
  Resize(64, 64);
  GameObject::Create("Camera", [](GameObject& object) {
    const Ref<Camera> camera = object.AddComponent<Camera>();
    camera->ClearFlags = CameraClear::Color;
    camera->BackgroundColor = Color::Black;
    object.GetTransform()->SetPose({0, 6, 0}, Quaternion::Euler(90, 0, 0));
  });
  runtime.Frame(0.1f);
  // Returns the colours in the four quarters of the picture.
  const auto seen = [] {
    std::string colours;
    const std::vector<Color32> pixels = ScreenPicture(64, 64).Pixels;
    // The samples are the middles of the quarters, at columns and rows 16 and 48 of a picture 64
    // pixels wide.
    for (const int place : {16 * 64 + 16, 16 * 64 + 48, 48 * 64 + 16, 48 * 64 + 48}) {
      const Color32& pixel = pixels.at(place);
      colours += pixel.R > 128 ? pixel.G > 128 ? 'w' : 'r' : '-';
    }
    return colours;
  };
  const PreviewPlace place{Grid(1, 8), 0, GameObject::Create("Target")->GetTransform()};
  *TextureStamp::BeforeStamp = [](Texture2D&, const PixelRect&) { ADD_FAILURE() << "a preview paints nothing"; };
  // On a target of 16 by 16, the positions 4 and 12 are the centres of two opposite quarters.
  for (const auto& [position, picture] : {std::pair{4, "r---"}, {12, "---r"}}) {  // the stamp moves with the mouse
    StampPreview::Draw(place, PaintUtil::StampTransform(Vector2::One * position, {6, 6}, 0), Vector2(16, 16),
                       Filled(Color::Red), Vector2::One, Vector2::Zero);
    EXPECT_EQ(seen(), picture);
    runtime.Frame(0.1f);
  }
  // The stamp preview has to be gone before the texture preview is judged, since both are drawn at
  // the same place.
  StampPreview::ReleaseAll();
  StampPreview::PurgeIdle();
  TexturePreview::Draw(place, Filled(Color::Red), Vector2::One, Vector2::Zero);
  EXPECT_EQ(seen(), "rrrr");
}
