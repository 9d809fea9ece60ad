/*
 * Checks raycasts, sphere casts and overlap queries against boxes, spheres and meshes. Make puts a
 * collider into the fixture's Runtime, and the tests query it directly, with no simulation step
 * needed in between. Results are compared with distances worked out by hand, or with a slow search
 * that tries each triangle or each collider. The shared hit is overwritten by each query that
 * receives it, also by one that misses.
 */
#include <gtest/gtest.h>

#include "platform/graphics/mesh.h"
#include "platform/physics/physics.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

constexpr float NaN = std::numeric_limits<float>::quiet_NaN(), Infinity = Mathf::Infinity;

// The collider is returned with its default shape, so callers set the size, radius or mesh
// afterwards. Position, rotation and scale belong to the object and not to the collider.
template <class T>
Ref<T> Make(const Vector3& position = {}, const Quaternion& rotation = Quaternion::Identity,
            const Vector3& scale = Vector3::One) {
  Ref<T> collider;
  GameObject::Create("Thing", [&](GameObject& object) {
    collider = object.AddComponent<T>();
    object.GetTransform()->SetPose(position, rotation);
    object.GetTransform()->SetLocalScale(scale);
  });
  return collider;
}

/// Returns a closed cube of triangles from −1 to 1, which face outwards.
Ref<Mesh> BoxMesh() {
  std::vector<Vector3> corners;
  // The bits of i choose the signs of x, y and z, so i = 6 gives (-1, 1, 1).
  for (int i = 0; i < 8; ++i) corners.emplace_back(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
  auto mesh = New<Mesh>();
  mesh->SetVertices(corners);
  mesh->SetTriangles(Physics::ConvexHull(corners));
  return mesh;
}

class QueriesTest : public testing::Test {
 protected:
  Runtime runtime;
  RaycastHit hit;
};

}  // namespace

TEST_F(QueriesTest, HitSurfacesFromOutsideOnly) {
  Make<BoxCollider>()->Size = {2, 2, 2};
  Make<SphereCollider>({10, 0, 0})->Radius = 1;
  Make<MeshCollider>({20, 0, 0})->SharedMesh = BoxMesh();
  // The box and the mesh both reach from -1 to 1, so one table of rays serves both. A ray from y =
  // 5 meets the upper face at y = 1 after 4 m. The ray just below a face starts at z = -5 and hits
  // the side at z = -1, also after 4 m.
  struct {
    const char* What;
    Vector3 Origin, Direction;
    float Length, Distance;  // a negative distance means no hit
  } cases[] = {
      {"from outside", {0, 5, 0}, {0, -1, 0}, 10, 4},
      {"just long enough", {0, 5, 0}, {0, -1, 0}, 4, 4},
      {"too short", {0, 5, 0}, {0, -1, 0}, 3.99f, -1},
      {"direction of any length", {0, 5, 0}, {0, -0.01f, 0}, 10, 4},
      {"away", {0, 5, 0}, {0, 1, 0}, 10, -1},
      {"from inside", {0, 0.5f, 0}, {0, -1, 0}, 10, -1},
      {"from the surface", {0, 1, 0}, {0, -1, 0}, 10, 0},
      {"along a face", {0.5f, 1, 0}, {0, 0, 1}, 10, -1},
      {"just above a face", {0, 1.001f, -5}, {0, 0, 1}, 10, -1},
      {"just below a face", {0, 0.999f, -5}, {0, 0, 1}, 10, 4},
  };
  for (const auto& [what, origin, direction, length, distance] : cases) {
    for (float x : {0.0f, 20.0f}) {  // tests the box collider and the mesh collider
      bool isHit = Physics::Raycast(origin + Vector3(x, 0, 0), direction, hit, length);
      EXPECT_EQ(isHit, distance >= 0) << what << " at " << x;
      // A miss has to reset the distance to 0, so the -1 in the table is raised to 0 here.
      EXPECT_NEAR(hit.Distance, std::max(distance, 0.0f), 1e-5f) << what << " at " << x;
    }
  }
  ASSERT_TRUE(Physics::Raycast({10, 5, 0.6f}, Vector3::Down, hit));  // the sphere is 0.8 m high at this point
  EXPECT_NEAR(hit.Point.Y, 0.8f, 1e-5f);
  // At z = 0.6 on a sphere of radius 1 the height is the root of 1 - 0.36, which is 0.8. The
  // normal equals the offset from the centre.
  EXPECT_EQ(hit.Normal, Vector3(0, 0.8f, 0.6f));
  EXPECT_FALSE(Physics::Raycast({10, 0.5f, 0}, Vector3::Down, hit, 3)) << "the ray starts inside the sphere";
  EXPECT_FALSE(hit.Collider);
}

TEST_F(QueriesTest, FindTheSameHeightEverywhereOnABox) {
  auto box = Make<BoxCollider>({13.7f, 0.3f, -91.3f});
  box->Size = {30, 1.7f, 30};
  box->Center = {0.1f, 0.7f, 0};
  ASSERT_TRUE(Physics::Raycast({13.7f, 50, -91.3f}, Vector3::Down, hit));
  // The top lies at 0.3 + 0.7 + 1.7 / 2 = 1.85, up to rounding. The first hit serves as the
  // reference for the other rays.
  float height = hit.Point.Y;
  for (int i = 0; i < 200; ++i) {
    Vector3 origin{13.7f + Random::Range(-12.0f, 12.0f), Random::Range(2.0f, 90.0f),
                   -91.3f + Random::Range(-12.0f, 12.0f)};
    Vector3 direction{Random::Range(-0.1f, 0.1f), -1, Random::Range(-0.1f, 0.1f)};
    if (!Physics::Raycast(origin, direction, hit)) continue;
    if (hit.Normal.Y < 0.5f) continue;  // the ray has hit a side
    // The height must agree to the last bit. Adding direction * distance to the origin would round
    // differently from ray to ray.
    EXPECT_EQ(std::bit_cast<int>(hit.Point.Y), std::bit_cast<int>(height));
    EXPECT_TRUE(hit.Normal.Equals(Vector3::Up));
  }
}

TEST_F(QueriesTest, FindTheSameTrianglesAsTryingEachOne) {
  std::vector<Vector3> points;
  std::vector<int> triangles;
  for (int i = 0; i < 600; ++i) {
    Vector3 place = Random::InsideUnitSphere() * 20;
    for (int corner = 0; corner < 3; ++corner) {
      // Each triangle gets three points of its own, so triangle t uses the points 3 * t to 3 * t +
      // 2, which the search below relies on.
      triangles.push_back(static_cast<int>(points.size()));
      points.push_back(place + Random::InsideUnitSphere() * 3);
    }
  }
  auto mesh = New<Mesh>();
  mesh->SetVertices(points);
  mesh->SetTriangles(triangles);
  Vector3 scale{1, 2, -0.5f};  // also mirrors the mesh
  auto collider = Make<MeshCollider>({5, 6, 7}, Quaternion::Euler(10, 20, 30), scale);
  collider->SharedMesh = mesh;
  auto transform = collider->GetTransform();
  int hits = 0;
  for (int i = 0; i < 2000; ++i) {
    // The points are at most 23 m from the mesh's origin, or 46 m after scaling by 2, so rays from
    // 60 m away start outside of the mesh. As they aim inwards, no triangle lies behind them, and
    // the search needs no check for negative distances.
    Vector3 origin = transform->Position() + Random::OnUnitSphere() * 60;
    Vector3 direction = (transform->Position() + Random::InsideUnitSphere() * 15 - origin).Normalized();
    float nearest = Infinity;
    int triangle = -1;
    for (int t = 0; t < 600; ++t) {
      Vector3 a = transform->TransformPoint(points[3 * t]), b = transform->TransformPoint(points[3 * t + 1]),
              c = transform->TransformPoint(points[3 * t + 2]);
      Vector3 normal = -Vector3::Cross(b - a, c - a);  // negative, because the mesh is mirrored
      float towards = Vector3::Dot(normal, direction);
      // Skips triangles seen from behind or edge-on. This also keeps the division below away from
      // zero.
      if (towards >= 0) continue;
      // This is where the ray meets the plane of the triangle: the distance to the plane along the
      // normal, divided by how fast the ray approaches it.
      float distance = Vector3::Dot(normal, a - origin) / towards;
      Vector3 at = origin + direction * distance;
      auto isInside = [&](const Vector3& from, const Vector3& to) {
        // A point is inside if it lies on the same side of all three edges. The comparison is <= 0
        // because the normal was negated above; with the unchanged normal it would be >= 0.
        return Vector3::Dot(Vector3::Cross(to - from, at - from), normal) <= 0;
      };
      if (distance < nearest && isInside(a, b) && isInside(b, c) && isInside(c, a)) nearest = distance, triangle = t;
    }
    bool isHit = Physics::Raycast(origin, direction, hit);
    ASSERT_EQ(isHit, triangle >= 0);
    if (!isHit) continue;
    ++hits;
    EXPECT_EQ(hit.TriangleIndex, triangle);
    EXPECT_NEAR(hit.Distance, nearest, 1e-3f);
    EXPECT_LT(Vector3::Dot(hit.Normal, direction), 0);
    EXPECT_NEAR(Vector3::Distance(hit.Point, origin + direction * nearest), 0, 1e-3f);
  }
  // Guards against a test that passes because almost all rays miss.
  EXPECT_GT(hits, 500);
}

TEST_F(QueriesTest, LetNoRaySlipBetweenTriangles) {
  std::vector<Vector3> points;
  std::vector<int> triangles;
  constexpr int cells = 20;
  for (int i = 0; i < (cells + 1) * (cells + 1); ++i) {
    // The spacings of 0.37 and 0.73 are not exact in binary, and the heights are random, so the
    // shared edges run through uneven numbers.
    points.emplace_back(i % (cells + 1) * 0.37f, Random::Value(), i / (cells + 1) * 0.73f);
  }
  for (int z = 0; z < cells; ++z) {
    for (int x = 0; x < cells; ++x) {
      int a = z * (cells + 1) + x, b = a + 1, c = a + cells + 1, d = c + 1;
      triangles.insert(triangles.end(), {a, c, b, b, c, d});
    }
  }
  auto mesh = New<Mesh>();
  mesh->SetVertices(points);
  mesh->SetTriangles(triangles);
  Make<MeshCollider>()->SharedMesh = mesh;
  for (int i = 0; i < 3000; ++i) {  // aims at inner corners and points on inner edges
    // Picks a row and a column that are not on the border, since a ray aimed at the outer edge may
    // rightly miss.
    int cell = Random::Range(1, cells - 1) * (cells + 1) + Random::Range(1, cells - 1);
    // Odd rounds aim at the edge towards the next point along x, even ones at the edge along z. In
    // every third round the fraction is 0, which is the corner itself.
    Vector3 target = Vector3::Lerp(points[cell], points[cell + (i % 2 ? 1 : cells + 1)], i % 3 ? Random::Value() : 0);
    Vector3 origin = target + Vector3(Random::Range(-9.0f, 9.0f), 30, Random::Range(-9.0f, 9.0f));
    // Only the hit counts, not its place, because a steep neighbour may stand in front of the
    // target. The direction is not normalized.
    ASSERT_TRUE(Physics::Raycast(origin, target - origin, hit)) << i;
  }
}

TEST_F(QueriesTest, UseAllEarlierChanges) {
  auto box = Make<BoxCollider>();
  auto object = box->GetGameObject();
  auto parent = GameObject::Create("Parent");
  // The ray goes straight down at z = 0, and no step runs between a change and the next query.
  // Each change below must therefore take effect at once.
  auto isHitAt = [&](float x) { return Physics::Raycast({x, 9, 0}, Vector3::Down); };
  EXPECT_TRUE(isHitAt(0));

  object->GetTransform()->SetPosition({5, 0, 0});
  EXPECT_FALSE(isHitAt(0));
  EXPECT_TRUE(isHitAt(5));
  object->GetTransform()->SetParent(parent->GetTransform());
  parent->GetTransform()->SetPosition({10, 0, 0});
  // The object keeps its offset of 5 from the parent, which has moved to 10.
  EXPECT_TRUE(isHitAt(15));
  box->Size = {9, 1, 1};
  // With a size of 9 the box covers x from 10.5 to 19.5, so the ray at 11 hits it only after the
  // change.
  EXPECT_TRUE(isHitAt(11));
  box->Center = {0, 0, 7};
  // The box now lies between z = 6.5 and 7.5, beside the ray.
  EXPECT_FALSE(isHitAt(15));
  box->Center = Vector3::Zero;
  EXPECT_TRUE(isHitAt(15));

  object->Layer = 2;
  EXPECT_FALSE(isHitAt(15)) << "the default mask does not contain layer 2";
  EXPECT_TRUE(Physics::Raycast({15, 9, 0}, Vector3::Down, 99, 1 << 2));
  object->Layer = 23;
  EXPECT_TRUE(isHitAt(15));
  EXPECT_FALSE(Physics::Raycast({15, 9, 0}, Vector3::Down, 99, 1 << 11));

  box->IsTrigger = true;
  // Triggers are hit by rays like other colliders.
  EXPECT_TRUE(isHitAt(15));
  box->Enabled = false;
  EXPECT_FALSE(isHitAt(15));
  // A collider that is disabled, or whose object is inactive through a parent, has empty bounds.
  EXPECT_EQ(box->Bounds(), Bounds());
  box->Enabled = true;
  EXPECT_EQ(box->Bounds(), Bounds({15, 0, 0}, {9, 1, 1}));
  parent->SetActive(false);
  EXPECT_FALSE(isHitAt(15));
  EXPECT_EQ(box->Bounds(), Bounds());
  parent->SetActive(true);
  EXPECT_TRUE(isHitAt(15));
  Object::DestroyImmediate(box);
  EXPECT_FALSE(isHitAt(15));
}

TEST_F(QueriesTest, ReportAllHitsTheNearestFirst) {
  std::vector<Ref<BoxCollider>> boxes;
  // The heights are out of order, so the order of creation cannot pass for the order of distance.
  for (float height : {3.0f, 9.0f, 1.0f, 7.0f, 5.0f}) boxes.push_back(Make<BoxCollider>({0, height, 0}));
  auto hits = Physics::RaycastAll({{0, 20, 0}, Vector3::Down});
  ASSERT_EQ(hits.size(), 5u);
  // The highest top is at 9.5, thus 10.5 m below the origin, and the others follow every 2 m.
  for (int i = 0; i < 5; ++i) EXPECT_NEAR(hits[i].Distance, 10.5f + 2 * i, 1e-4f);

  std::array<RaycastHit, 2> buffer;
  // Five boxes are in the way but the buffer holds two. It must get the nearest ones, which are
  // centred at 9 and 7.
  EXPECT_EQ(Physics::RaycastNonAlloc({0, 20, 0}, Vector3::Down, buffer), 2);
  EXPECT_EQ(buffer[0].Collider, boxes[1]);
  EXPECT_EQ(buffer[1].Collider, boxes[3]);

  EXPECT_TRUE(boxes[2]->Raycast({{0, 20, 0}, Vector3::Down}, hit, 99))
      << "this function ignores the colliders in front";
  EXPECT_EQ(hit.Collider, boxes[2]);
  EXPECT_TRUE(Physics::Linecast({0, 4, 0}, {0, 0, 0}, hit));
  EXPECT_EQ(hit.Collider, boxes[0]);
  // The line ends at 3.6, just above the top of the box at 3.5.
  EXPECT_FALSE(Physics::Linecast({0, 4, 0}, {0, 3.6f, 0}, hit));
  EXPECT_EQ(Physics::GetColliderByInstanceID(boxes[4]->GetInstanceID()), boxes[4]);
}

TEST_F(QueriesTest, ReturnTextureCoordinatesOfAMesh) {
  auto mesh = New<Mesh>();
  mesh->SetVertices({{0, 0, 0}, {0, 0, 2}, {2, 0, 0}});
  mesh->SetUv({{0, 0}, {0, 1}, {1, 0}});
  mesh->SetTriangles({0, 1, 2});
  Make<MeshCollider>()->SharedMesh = mesh;
  ASSERT_TRUE(Physics::Raycast({0.5f, 1, 1}, Vector3::Down, hit));
  // The point is a quarter of the way along the edge to x = 2 and half of the way along the edge
  // to z = 2, which gives (0.25, 0.5). The mesh has no second set of coordinates, so that one
  // stays zero.
  EXPECT_EQ(hit.TextureCoord, Vector2(0.25f, 0.5f));
  EXPECT_EQ(hit.TextureCoord2, Vector2());
  EXPECT_TRUE(hit.Normal.Equals(Vector3::Up));
}

TEST_F(QueriesTest, SphereCastsHitObjects) {
  auto box = Make<BoxCollider>();
  auto ball = Make<SphereCollider>({10, 0, 0});
  auto mesh = Make<MeshCollider>({20, 0, 0});
  mesh->SharedMesh = BoxMesh();
  using List = std::vector<Ref<Collider>>;
  EXPECT_EQ(Physics::OverlapSphere({0, 1, 0}, 0.51f), List{box});
  // The edge of the box at (0.5, 0.5) is 0.707 m away, a little more than the radius.
  EXPECT_EQ(Physics::OverlapSphere({1, 1, 0}, 0.7f), List()) << "the sphere ends just before the corner of the box";
  EXPECT_EQ(Physics::OverlapSphere({10, 2, 0}, 1.51f), List{ball});
  EXPECT_EQ(Physics::OverlapSphere({20, 2, 0}, 1.01f), List{mesh});
  // The colliders are expected in the order in which they were created.
  EXPECT_EQ(Physics::OverlapSphere({10, 0, 0}, 11), (List{box, ball, mesh}));

  for (float x : {0.0f, 10.0f, 20.0f}) {
    // The mesh reaches 1 m from its centre, the box and the ball 0.5 m. With a radius of 0.2 the
    // sphere touches at an offset of 0.19 beyond the side and passes at 0.21.
    float side = x == 20 ? 1 : 0.5f;
    EXPECT_TRUE(Physics::SphereCast({x + side + 0.19f, 5, 0}, 0.2f, Vector3::Down)) << x;
    EXPECT_FALSE(Physics::SphereCast({x + side + 0.21f, 5, 0}, 0.2f, Vector3::Down)) << x;
    // The sphere's lower end starts at 4.8 and would have to move 3.8 m to the mesh, or 4.3 m to
    // the other two.
    EXPECT_FALSE(Physics::SphereCast({x, 5, 0}, 0.2f, Vector3::Down, 3.7f)) << x << " too short";
    EXPECT_FALSE(Physics::SphereCast({x, side, 0}, 0.2f, Vector3::Down)) << x << " touches at the start";
  }
}

TEST_F(QueriesTest, StayCorrectWhileTheWorldChanges) {
  std::vector<Ref<Collider>> colliders;
  auto place = [] { return Random::InsideUnitSphere() * 20; };
  auto any = [&] { return colliders[Random::Range(0, static_cast<int>(colliders.size()))]; };
  auto mesh = BoxMesh();
  int hits = 0;
  for (int round = 0; round < 3000; ++round) {
    // The first rounds only create colliders, until there are 20. From then on one of ten deeds is
    // drawn; creating by deed 1 stops at 150, after which it moves a collider like the last
    // branch.
    int deed = colliders.size() < 20 ? 0 : Random::Range(0, 10);
    if (deed == 0 || (deed == 1 && colliders.size() < 150)) {
      auto rotation = Quaternion::Euler(place() * 9);
      if (round % 3 == 0) colliders.push_back(Make<BoxCollider>(place(), rotation));
      if (round % 3 == 1) colliders.push_back(Make<SphereCollider>(place(), rotation));
      if (round % 3 == 2) colliders.push_back(Make<MeshCollider>(place(), rotation));
      // The list holds plain Collider references, so the slot is wrapped in a reference of the
      // exact type to reach the mesh.
      if (round % 3 == 2) Ref<MeshCollider>(colliders.back().Slot())->SharedMesh = mesh;
    } else if (deed == 2) {
      auto gone = any();
      // The entry is removed while the reference is still valid. Its children are found by the
      // erase after the deeds.
      std::erase(colliders, gone);
      Object::DestroyImmediate(gone->GetGameObject());
    } else if (deed == 3) {
      auto below = any()->GetTransform(), above = any()->GetTransform();
      // The check keeps the hierarchy free of loops.
      if (!above->IsChildOf(below)) below->SetParent(above, round % 2);
    } else if (deed == 4) {
      any()->GetGameObject()->SetActive(round % 2);
    } else if (deed == 5) {
      any()->Enabled = round % 2;
    } else if (deed == 6) {
      if (auto box = any()->GetComponent<BoxCollider>()) box->Size = place() * 0.3f;
    } else if (deed == 7) {
      // This collider is not added to the list, which is why the comparison below searches the
      // world for colliders instead.
      any()->GetGameObject()->AddComponent<SphereCollider>()->Radius = 0.2f;
    } else {
      any()->GetTransform()->SetPosition(place());
    }
    std::erase(colliders, nullptr);  // removes children that were destroyed with their parents

    Vector3 origin = Random::OnUnitSphere() * 40;
    Ray ray(origin, place() - origin);
    float nearest = Infinity;
    for (auto& each : Object::FindObjectsOfType<Collider>()) {
      RaycastHit alone;
      // Asking each collider alone gives the true nearest hit, without help from whatever finds
      // candidates for the whole world.
      if (each->Raycast(ray, alone, 99)) nearest = std::min(nearest, alone.Distance);
    }
    ASSERT_EQ(Physics::Raycast(ray, hit, 99), nearest < Infinity) << round;
    // The distances must be exactly equal, without a tolerance, and 0 after a miss.
    ASSERT_EQ(hit.Distance, nearest < Infinity ? nearest : 0) << round;
    hits += hit.Collider != nullptr;
  }
  EXPECT_GT(hits, 300);
}

TEST_F(QueriesTest, SurviveInvalidValues) {
  auto flat = New<Mesh>(), broken = New<Mesh>();
  // The three points lie on one line and the second triangle uses one point three times, so
  // neither has an area or a normal.
  flat->SetVertices({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}});
  flat->SetTriangles({0, 1, 2, 0, 0, 0});
  broken->SetVertices({{NaN, 0, 0}, {Infinity, 0, 1}, {1e38f, 1e38f, -1e38f}, {0, 0, 0}, {0, 0, 1}, {1, 0, 0}});
  // Mixes triangles with NaN, infinite and huge corners with a sound one, made of the last three
  // points.
  broken->SetTriangles({0, 1, 2, 2, 3, 4, 3, 4, 5});
  for (const Vector3& scale :
       {Vector3::One, Vector3::Zero, Vector3{1, 0, 1}, Vector3{NaN, 1, 1}, Vector3{1e30f, 1, 1}}) {
    for (const Vector3& position : {Vector3::Zero, Vector3{NaN, 0, 0}, Vector3{0, Infinity, 0}}) {
      for (auto& mesh : {flat, broken, New<Mesh>(), Ref<Mesh>()}) {
        // The last two meshes are an empty one and none at all.
        Make<MeshCollider>(position, {}, scale)->SharedMesh = mesh;
      }
      Make<BoxCollider>(position, {}, scale)->Size = {1, NaN, 1};
      Make<SphereCollider>(position, {NaN, 0, 0, 1}, scale)->Radius = -1;
    }
  }
  // A valid box stands below the broken colliders. Its top at -4.5 is 13.5 m from the first
  // origin, so the lengths 99 and Infinity both reach it.
  auto box = Make<BoxCollider>({0, -5, 0});
  for (const Vector3& origin : {Vector3{0.1f, 9, 0.1f}, Vector3{NaN, 0, 0}, Vector3{1e38f, 1e38f, 1e38f}}) {
    for (const Vector3& direction : {Vector3::Down, Vector3::Zero, Vector3{NaN, 0, 0}, Vector3{Infinity, 0, 0}}) {
      for (float length : {99.0f, 0.0f, -1.0f, NaN, Infinity}) {
        bool isHit = Physics::Raycast(origin, direction, hit, length);
        // A comparison with NaN is false, so a length of NaN counts as no hit, like 0 and -1.
        bool canHit = origin.Y == 9 && direction == Vector3::Down && length > 0;
        EXPECT_EQ(isHit, canHit) << origin.ToText() << direction.ToText() << length;
        // The results of these two are not compared; the calls just have to return.
        Physics::SphereCast(origin, length, direction, length);
        Physics::OverlapSphere(origin, length);
      }
    }
  }
  // The simulation must also get through a step with these colliders in the world.
  runtime.FixedStep();
  EXPECT_TRUE(box->Raycast({{0, 9, 0}, Vector3::Down}, hit, 99));
  EXPECT_TRUE(Physics::ConvexHull({}).empty());
  std::vector<Vector3> points{{NaN, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {0, 0, 0}, {1, 0, 0}};
  // Without the NaN point and the duplicate, four corners remain. They form a tetrahedron of 4
  // triangles, thus 12 indices.
  EXPECT_EQ(Physics::ConvexHull(points).size(), 12u);
}
