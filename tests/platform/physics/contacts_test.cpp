/*
 * Drops, slides, throws and overlaps bodies, and compares where they end up and which contact
 * callbacks arrive with values from simple mechanics. The Make functions build floors, meshes and
 * bodies, ContactsTest owns the Runtime that simulates them, and Steps advances it. One step lasts
 * 0.02 s, so 50 steps are one second; the expected distances and speeds rest on this. Ear turns
 * callbacks into a string, so that a test can compare their kind and order. Loops that reuse one
 * Runtime remove or disable their objects before the next round, which would otherwise collide
 * with them.
 */
#include "platform/physics/contacts.h"

#include <gtest/gtest.h>

#include "platform/graphics/mesh.h"
#include "platform/physics/layers.h"
#include "platform/physics/physics.h"
#include "platform/physics/testing.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

// The box is 1 m thick with its centre at -0.5, so its top lies at y = 0. A unit box or ball at
// rest on it has its centre at y = 0.5, the height that the tests expect.
Ref<Collider> MakeFloor() {
  Ref<BoxCollider> box;
  GameObject::Create("Floor", [&](GameObject& floor) {
    box = floor.AddComponent<BoxCollider>();
    box->Size = {100, 1, 100};
    floor.GetTransform()->SetPosition({0, -0.5f, 0});
  });
  return box;
}

/// Creates a ground of many triangles. `height` returns the height at x and z.
template <class Height>
Ref<Collider> MakeGround(const Height& height) {
  std::vector<Vector3> points;
  std::vector<int> triangles;
  constexpr int cells = 40;
  for (int i = 0; i < (cells + 1) * (cells + 1); ++i) {
    // The 41 x 41 points stand 0.7 m apart, so the ground reaches from -14 to 14 along x and z.
    float x = 0.7f * (i % (cells + 1) - cells / 2), z = 0.7f * (i / (cells + 1) - cells / 2);
    points.emplace_back(x, height(x, z), z);
    // From point i, b is the next point along x, c the next along z, and d lies opposite. Points
    // in the last column or row start no cell, because their neighbours would belong to another
    // row or lie past the end. Both triangles are wound so that their normals point up; the
    // reverse order would make the ground face down.
    int column = i % (cells + 1), b = i + 1, c = i + cells + 1, d = c + 1;
    if (column < cells && i / (cells + 1) < cells) triangles.insert(triangles.end(), {i, c, b, b, c, d});
  }
  auto mesh = New<Mesh>();
  mesh->SetVertices(points);
  mesh->SetTriangles(triangles);
  Ref<MeshCollider> collider;
  GameObject::Create("Ground", [&](GameObject& ground) { collider = ground.AddComponent<MeshCollider>(); });
  collider->SharedMesh = mesh;
  return collider;
}

/// Creates a static box, or a static mesh of the same shape.
Ref<GameObject> MakeBlock(bool isMesh, const Vector3& size, const Vector3& position) {
  return GameObject::Create("Block", [&](GameObject& block) {
    // Both shapes measure 1 m along each axis before scaling, so the scale alone gives them the
    // same size.
    block.GetTransform()->SetLocalScale(size);
    block.GetTransform()->SetPosition(position);
    if (!isMesh) return void(block.AddComponent<BoxCollider>());
    std::vector<Vector3> corners;
    // The bits of i choose the signs of x, y and z: i = 5 is binary 101 and gives (0.5, -0.5,
    // 0.5).
    for (int i = 0; i < 8; ++i) corners.emplace_back(i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f);
    auto cube = New<Mesh>();
    cube->SetVertices(corners);
    cube->SetTriangles(Physics::ConvexHull(corners));
    block.AddComponent<MeshCollider>()->SharedMesh = cube;
  });
}

// The Rigidbody is what lets the object move; floors and blocks have a collider alone and stay in
// place. The caller gets the Rigidbody and reaches the object and its collider through it.
template <class T = BoxCollider>
Ref<Rigidbody> MakeBody(const Vector3& position) {
  Ref<GameObject> object = GameObject::Create("Body", [&](GameObject& o) {
    o.AddComponent<T>();
    o.AddComponent<Rigidbody>();
    o.GetTransform()->SetPosition(position);
  });
  return object->GetComponent<Rigidbody>();
}

/// Records its contacts as letters.
struct Ear : Behaviour, ContactListener {
  std::string Heard;
  std::vector<Collision> Collisions;
  std::function<void()> Answer;  // called once, at the next contact
  // The letter is stored before the answer runs, so it is kept even if the answer throws.
  void Hear(char what) {
    Heard += what;
    // The exchange empties Answer before the call, so a contact that arrives while the answer runs
    // cannot start it again.
    if (auto answer = std::exchange(Answer, {})) answer();
  }
  // Small letters stand for triggers and capitals for collisions: e and E for enter, s and S for
  // stay, x and X for exit.
  void OnTriggerEnter(const Ref<Collider>& other) override { Hear('e'); }
  void OnTriggerStay(const Ref<Collider>& other) override { Hear('s'); }
  void OnTriggerExit(const Ref<Collider>& other) override { Hear('x'); }
  void OnCollisionEnter(const Collision& collision) override {
    Collisions.push_back(collision);
    Hear('E');
  }
  void OnCollisionStay(const Collision& collision) override { Hear('S'); }
  void OnCollisionExit(const Collision& collision) override { Hear('X'); }
};

class ContactsTest : public testing::Test {
 protected:
  void Steps(int count) {
    for (int i = 0; i < count; ++i) runtime.FixedStep();
  }
  // The fixture is built anew for each test, so no objects or layer changes pass from one test to
  // the next. The runtime outlives the references that are local to the test body.
  Runtime runtime;
};

}  // namespace

TEST_F(ContactsTest, BringFallingBodiesToRest) {
  for (bool isMesh : {false, true}) {
    auto floor = isMesh ? MakeGround([](float, float) { return 0; }) : MakeFloor();
    // The ball falls 19.5 m, which takes about 2 s or 100 steps, so 250 steps leave it time to
    // settle. It is 4 m to the side and does not meet the box.
    auto box = MakeBody({0, 3, 0}), ball = MakeBody<SphereCollider>({4, 20, 0});
    box->SetRotation(Quaternion::Euler(10, 20, 30));
    Steps(250);
    EXPECT_TRUE(box->IsSleeping());
    EXPECT_NEAR(box->Position().Y, 0.5f, 0.01f);
    EXPECT_NEAR(ball->Position().Y, 0.5f, 0.01f);
    // A sleeping body must not creep, so its place is compared after another 5 s.
    Vector3 place = box->Position();
    Steps(250);
    EXPECT_TRUE(box->Position().Equals(place));

    // The bodies sleep by now, so losing the floor has to wake them. In one second they fall
    // almost 5 m.
    floor->Enabled = false;  // everything on the floor falls
    Steps(50);
    EXPECT_LT(box->Position().Y, -1);
    for (auto& each : {box, ball}) Object::DestroyImmediate(each->GetGameObject());
  }
}

TEST_F(ContactsTest, HoldAStackOfTenBoxesForAMinute) {
  MakeFloor();
  std::vector<Ref<Rigidbody>> boxes;
  // Neighbours are shifted by 2 cm and start 1 mm apart, so the stack is slightly uneven and has
  // to settle. The 3000 steps below are the minute of simulated time.
  for (int i = 0; i < 10; ++i) boxes.push_back(MakeBody({0.02f * (i % 2), 0.5f + 1.001f * i, 0}));
  Steps(3000);
  for (int i = 0; i < 10; ++i) {
    EXPECT_NEAR(boxes[i]->Position().Y, 0.5f + i, 0.05f);
    EXPECT_NEAR(boxes[i]->Position().X, 0, 0.05f);
    // An upward component of 0.999 allows a tilt of about 2.5 degrees.
    EXPECT_GT(boxes[i]->GetTransform()->Up().Y, 0.999f);
  }
}

TEST_F(ContactsTest, UseTheConvexHullOfMovingMeshes) {
  std::vector<Vector3> points;  // a stone with more points than contacts need
  // The points lie on an ellipsoid with half axes of 1, 0.5 and 0.7 m. The limits below follow
  // from the shortest one: a stone lying flat has its centre about 0.5 m above the ground, and two
  // stones touching along that axis are about 1 m apart.
  for (int i = 0; i < 300; ++i) points.push_back(Vector3::Scale(Random::OnUnitSphere(), {1, 0.5f, 0.7f}));
  auto stone = New<Mesh>();
  stone->SetVertices(points);
  stone->SetTriangles(Physics::ConvexHull(points));
  MakeGround([](float x, float z) { return 0.02f * (x * x + z * z); });  // a hollow, so that all stones meet
  std::vector<Ref<Rigidbody>> stones;
  for (int i = 0; i < 6; ++i) {
    stones.push_back(MakeBody<MeshCollider>({0.8f * (i % 3), 3 + 1.5f * i, 0}));
    stones.back()->GetComponent<MeshCollider>()->SharedMesh = stone;
    // Damping takes the spin out of the round stones, which must be slower than 0.1 m/s after 30
    // s.
    stones.back()->AngularDamping = 2;
  }
  Steps(1500);
  for (auto& each : stones) {
    EXPECT_GT(each->Position().Y, 0.4f);
    EXPECT_LT(each->Position().Y, 3);
    EXPECT_LT(each->Velocity().Magnitude(), 0.1f);
    for (auto& other : stones) {
      EXPECT_TRUE(each == other || Vector3::Distance(each->Position(), other->Position()) > 0.9f);
    }
  }
}

TEST_F(ContactsTest, LetBodiesSlideOverInnerEdges) {
  // Holds the final x of each kind of floor: 0 is one box, 1 a mesh and 2 the same mesh mirrored.
  float ends[3];
  for (int kind : {0, 1, 2}) {
    const bool isMesh = kind > 0;
    auto floor = isMesh ? MakeGround([](float, float) { return 0; }) : MakeFloor();
    // A negative scale along one axis reverses the winding of the triangles. The upper side must
    // carry the box nevertheless.
    if (kind == 2) floor->GetTransform()->SetLocalScale({-1, 1, 1});
    // At z = 0.1 the box covers z from -0.4 to 0.6, so it slides along the row of edges at z = 0
    // and crosses the edges between the cells.
    auto box = MakeBody({-10, 0.5f, 0.1f});
    Steps(10);
    box->SetVelocity({8, 0, 0});
    float highest = 0, turned = 0;
    for (int i = 0; i < 100; ++i) {
      Steps(1);
      // The extremes are taken after each single step, because a short hop or tilt at an edge
      // would not show in the final pose.
      highest = std::max(highest, box->Position().Y);
      turned = std::max(turned, Quaternion::Angle(box->Rotation(), Quaternion::Identity));
    }
    EXPECT_LT(highest, 0.52f) << kind;
    EXPECT_LT(turned, 5) << kind;
    ends[kind] = box->Position().X;
    for (const Ref<Component>& each : {Ref<Component>(floor), Ref<Component>(box)}) {
      Object::DestroyImmediate(each->GetGameObject());
    }
  }
  // Friction stops a body after v * v / (2 * friction * g). With 8 m/s and a friction of 0.6 that
  // is 64 / 11.77 = 5.44 m, so the box ends near x = -4.56. It takes about 1.4 s, well within the
  // 100 steps.
  EXPECT_NEAR(ends[0], -10 + 8 * 8 / (2 * 0.6f * 9.81f), 0.4f);
  EXPECT_NEAR(ends[1], ends[0], 0.15f) << "many triangles are as smooth as one box";
  EXPECT_NEAR(ends[2], ends[0], 0.15f) << "a mirrored mesh is as smooth, too";
}

TEST_F(ContactsTest, LetBodiesSlideOverJointsOfTheGround) {
  for (bool isMesh : {false, true}) {
    SCOPED_TRACE(isMesh);
    std::vector<Ref<GameObject>> all;
    for (int i = 0; i < 10; ++i) {  // floor and wall consist of ten pieces each
      // The pieces are 4 m wide and 4 m apart, so they touch without gaps and form a ground from x
      // = -2 to 38. The inner side of the wall is at z = 3.
      all.push_back(MakeBlock(isMesh, {4, 1, 20}, {4.0f * i, -0.5f, 0}));
      all.push_back(MakeBlock(isMesh, {4, 4, 2}, {4.0f * i, 2, 4}));
    }
    auto slides = MakeBody({0, 0.5f, 0}), grazes = MakeBody({0, 2, 2}), rolls = MakeBody<SphereCollider>({0, 0.5f, 2});
    for (auto& body : {slides, grazes, rolls}) all.push_back(body->GetGameObject());
    // Without gravity, a vertical speed of this body can only come from its contacts with the
    // wall, which is what the check of Velocity().Y looks for.
    grazes->UseGravity = false;
    Steps(10);
    for (auto& body : {slides, rolls}) body->SetVelocity({12, 0, 0});
    for (float angle : {5.0f, 10.0f}) {
      // The pose and both velocities are set back, because the second angle starts after the first
      // run has moved and turned the body.
      grazes->SetPosition({0, 2, 2});
      grazes->SetRotation(Quaternion::Identity);
      grazes->SetAngularVelocity({});
      // The negative turn points the velocity towards the wall: at 5 degrees about 1 m/s of the 12
      // m/s goes along +z. The wall is half a metre away, so the body soon grazes it and then
      // passes the joints.
      grazes->SetVelocity(Quaternion::Euler(0, -angle, 0) * Vector3(12, 0, 0));
      for (int i = 0; i < 125; ++i) {
        Steps(1);
        // The ball may rise by at most 1 cm at a joint. The check ends at x = 37, shortly before
        // the end of the ground.
        EXPECT_TRUE(rolls->Position().X > 37 || rolls->Position().Y < 0.51f) << rolls->Position().X;
      }
      EXPECT_GT(grazes->Position().X, 25) << angle;
      EXPECT_NEAR(grazes->Velocity().Y, 0, 0.1f) << angle;
    }
    // The expected way is 144 / 11.77 = 12.2 m, which crosses the joints at x = 2, 6 and 10.
    EXPECT_NEAR(slides->Position().X, 12 * 12 / (2 * 0.6f * 9.81f), 1);
    for (auto& gone : all) Object::DestroyImmediate(gone);
  }
}

TEST_F(ContactsTest, FrictionIsThatOfTheSmootherSurface) {
  auto smooth = New<PhysicMaterial>();
  smooth->Friction = 0.2f;
  // The smooth material is on the box in the first round and on the floor in the second. Both must
  // give the same way, so the lower of the two values counts, whichever side it is on.
  for (bool isFloor : {false, true}) {
    auto floor = MakeFloor();
    auto box = MakeBody({0, 0.5f, 0});
    (isFloor ? floor : box->GetComponent<Collider>())->Material = smooth;
    Steps(10);
    box->SetVelocity({8, 0, 0});
    Steps(250);
    // With a friction of 0.2 the way is 64 / 3.92 = 16.3 m, against 5.4 m with the usual 0.6. The
    // box needs about 4.1 s of the 5 s.
    EXPECT_NEAR(box->Position().X, 8 * 8 / (2 * 0.2f * 9.81f), 0.8f);
    for (auto& gone : {floor->GetGameObject(), box->GetGameObject()}) Object::DestroyImmediate(gone);
  }
}

TEST_F(ContactsTest, StopBodiesThatHitButNotBodiesThatPass) {
  for (int i = 0; i < 2000; ++i) {
    // The two lowest bits of i go through all four pairs of shapes, so each pair gets 500 tries.
    const bool isMesh = i & 1, isBall = i & 2;
    const float turn = Random::Range(0.0f, 90.0f), speed = Random::Range(3.0f, 40.0f);
    auto pillar = MakeBlock(isMesh, {1, 4, 1}, {});
    pillar->GetTransform()->SetRotation(Quaternion::Euler(0, turn, 0));
    // This is how far the turned pillar extends along z: 0.5 m at 0 degrees and 0.71 m at 45
    // degrees. The body reaches another 0.5 m, so spare is the gap between the two as the body
    // passes, and a negative spare means a hit.
    const float reach = (std::sin(turn * Mathf::Deg2Rad) + std::cos(turn * Mathf::Deg2Rad)) / 2;
    const float spare = Random::Range(-1.0f, 0.5f);
    const Vector3 start(-5 - Random::Value(), 0, reach + 0.5f + spare);
    auto body = isBall ? MakeBody<SphereCollider>(start) : MakeBody(start);
    body->UseGravity = false;
    body->SetVelocity({speed, 0, 0});
    // Even at 3 m/s, 200 steps cover 12 m, more than the 9 m from the farthest start to x = 3. At
    // 40 m/s the body moves 0.8 m per step.
    for (int step = 0; step < 200 && body->Position().X < 3; ++step) Steps(1);
    // There is no gravity, so a body that touches nothing keeps its velocity, and a change proves
    // a contact.
    const bool isStruck = !body->Velocity().Equals({speed, 0, 0});
    // Within 1 cm of the border between hit and miss, either result is accepted.
    if (std::fabs(spare) > 0.01f) {
      EXPECT_EQ(isStruck, spare < 0) << (isBall ? "ball, " : "box, ") << (isMesh ? "mesh, " : "box, ") << spare;
    }
    for (auto& gone : {pillar, body->GetGameObject()}) Object::DestroyImmediate(gone);
  }
}

TEST_F(ContactsTest, StopFastBodiesAtThinSurfaces) {
  MakeGround([](float x, float z) { return 0.2f * std::sin(x) * std::cos(z); });
  auto box = MakeBody({0.3f, 30, 0.3f}), ball = MakeBody<SphereCollider>({5, 30, 0}),
       pea = MakeBody<SphereCollider>({5.3f, 30, 2});
  // This ball is 3 cm wide but moves 1.2 m or more per step, so it would pass the ground, which
  // has no thickness, if contacts were looked for only at the end of a step.
  pea->GetComponent<SphereCollider>()->Radius = 0.015f;
  for (auto& body : {box, ball, pea}) body->SetVelocity({0, -60, 0});
  Steps(100);
  for (auto& body : {box, ball, pea}) EXPECT_GT(body->Position().Y, -0.2f);
}

TEST_F(ContactsTest, PushApartNoFasterThanAllowed) {
  // Both boxes are 1 m wide and their centres are 0.6 m apart, so they overlap by 0.4 m from the
  // start.
  auto mover = MakeBody({0, 0, 0}), wall = MakeBody({0.6f, 0, 0});
  wall->IsKinematic = true;
  mover->UseGravity = false;
  mover->MaxDepenetrationVelocity = 0;
  Steps(10);
  EXPECT_EQ(mover->Position(), Vector3::Zero);
  mover->MaxDepenetrationVelocity = 1;
  Steps(10);
  // At 1 m/s, 10 steps of 0.02 s move the body by 0.2 m, which is half of the overlap.
  EXPECT_NEAR(mover->Position().X, -0.2f, 0.03f);
  EXPECT_NEAR(mover->Velocity().X, 0, 0.1f) << "bodies are pushed apart without gaining speed";
}

TEST_F(ContactsTest, FollowTheLayers) {
  auto floor = MakeFloor();
  floor->GetGameObject()->Layer = 11;
  auto lands = MakeBody({0, 1, 0}), falls = MakeBody({5, 1, 0});
  lands->GetGameObject()->Layer = 15;
  falls->GetGameObject()->Layer = 14;
  Steps(100);
  EXPECT_NEAR(lands->Position().Y, 0.5f, 0.01f);
  EXPECT_LT(falls->Position().Y, -10);
  EXPECT_TRUE(lands->IsSleeping());
  // The body sleeps on the floor at this point, so the changed rule must also wake it. The layers
  // are given in the opposite order to show that the order does not matter.
  Physics::IgnoreLayerCollision(15, 11);
  Steps(50);
  EXPECT_LT(lands->Position().Y, 0);
}

TEST_F(ContactsTest, ReportTriggersToBothObjects) {
  auto zone = GameObject::Create("Zone", [](GameObject& o) {
    o.AddComponent<SphereCollider>()->IsTrigger = true;
    o.AddComponent<Ear>();
    o.Layer = 17;
  });
  auto body = MakeBody({5, 0, 0});
  auto object = body->GetGameObject();
  body->IsKinematic = true;
  object->Layer = 16;
  Ref<Ear> part;
  object->Child("Part", [&](GameObject& o) { part = o.AddComponent<Ear>(); });
  auto ear = object->AddComponent<Ear>(), other = zone->GetComponent<Ear>();
  Steps(2);
  // The box now begins at x = 0.3, inside the ball, which reaches to 0.5. The three steps give
  // "ess".
  body->SetPosition({0.8f, 0, 0});
  Steps(3);
  ear->SetEnabled(false);  // disabled behaviours still get contacts
  Steps(1);
  // The nearest corner of the box is at (0.4, 0.4), which is 0.57 m from the centre of the ball
  // and so outside its radius of 0.5. The first step reports the exit and the second nothing.
  body->SetPosition({0.9f, 0.9f, 0});  // the boxes overlap, the ball does not reach the corner
  Steps(2);
  EXPECT_EQ(ear->Heard, "esssx");
  EXPECT_EQ(other->Heard, "esssx");
  EXPECT_EQ(part->Heard, "");

  body->SetPosition({0, 0, 0});
  object->Layer = 17;  // this layer does not collide with the zone
  Steps(2);
  EXPECT_EQ(other->Heard, "esssx");
}

TEST_F(ContactsTest, ReportHowBodiesMeet) {
  auto floor = MakeFloor();
  auto body = MakeBody({0, 2, 0});
  auto ear = body->GetGameObject()->AddComponent<Ear>(), ground = floor->GetGameObject()->AddComponent<Ear>();
  Steps(40);
  ASSERT_EQ(ear->Collisions.size(), 1u);
  const Collision& collision = ear->Collisions[0];
  EXPECT_EQ(collision.Collider, floor);
  EXPECT_EQ(collision.Rigidbody, nullptr);
  EXPECT_EQ(collision.Transform, floor->GetTransform());
  // The speed after a fall of 1.5 m is 5.4 m/s. It is positive although the body falls, because
  // the velocity is that of the other object as seen from the one that gets the callback.
  EXPECT_NEAR(collision.RelativeVelocity.Y, std::sqrt(2 * 9.81f * 1.5f), 0.2f);
  ASSERT_EQ(collision.ContactCount(), 4);
  // The normal points from the other collider to the receiver, so the body gets up and the floor
  // gets down for the same contact.
  EXPECT_EQ(collision.Contacts[0].Normal, Vector3::Up);
  EXPECT_NEAR(collision.Contacts[0].Point.Y, 0, 0.01f);
  EXPECT_EQ(Physics::GetColliderByInstanceID(collision.Contacts[0].OtherColliderId), floor);
  ASSERT_EQ(ground->Collisions.size(), 1u);
  EXPECT_EQ(ground->Collisions[0].Rigidbody, body);
  EXPECT_EQ(ground->Collisions[0].Contacts[0].Normal, Vector3::Down);

  ear->Heard = "";
  Steps(100);
  EXPECT_TRUE(body->IsSleeping());
  // Stay is reported once per step, also in the steps in which the body already sleeps.
  EXPECT_EQ(ear->Heard, std::string(100, 'S'));
  body->SetPosition({0, 5, 0});
  Steps(2);
  EXPECT_EQ(ear->Heard.back(), 'X');
}

TEST_F(ContactsTest, AllowEverythingInsideTheirCallbacks) {
  // The 28 bodies go through the seven deeds four times, so four of them throw.
  test::ExpectErrors(4);
  enum Deed { DestroySelf, DestroyOther, Deactivate, Reparent, RemoveBody, Relayer, Throw, Count };
  auto floor = MakeFloor();
  auto parent = GameObject::Create("Parent");
  std::vector<Ref<GameObject>> objects;
  int done = 0;
  for (int i = 0; i < 4 * Count; ++i) {
    auto body = MakeBody({1.1f * (i % 6), 1 + 1.2f * (i / 6), 0});
    auto object = body->GetGameObject();
    auto ear = object->AddComponent<Ear>();
    objects.push_back(object);
    // The ear and i are copied, because they change with each round of the loop, while the answers
    // run later, inside Steps. By then the list of objects is complete, so the index of the
    // neighbour is valid.
    ear->Answer = [&, ear, i] {
      ++done;
      Ref<GameObject> self = ear->GetGameObject(), other = objects[(i + 1) % objects.size()];
      switch (i % Count) {
        case DestroySelf:
          return Object::DestroyImmediate(self);
        case DestroyOther:
          return Object::DestroyImmediate(other);
        case Deactivate:
          return self->SetActive(false);
        case Reparent:
          return self->GetTransform()->SetParent(parent->GetTransform());
        case RemoveBody:
          return Object::DestroyImmediate(self->GetComponent<Rigidbody>());
        case Relayer:
          self->Layer = 9;
          MakeBody({0, 9, 0});
          return;
        case Throw:
          throw InvalidOperationError("on purpose");
      }
    };
  }
  Steps(200);
  // The neighbour that DestroyOther removes is a Deactivate body, which may not have had its own
  // turn yet. That can cost up to four answers, and 28 - 4 = 24 is still above the limit of 21.
  EXPECT_GT(done, 3 * Count);
  RaycastHit hit;
  EXPECT_TRUE(floor->Raycast({{30, 5, 30}, Vector3::Down}, hit, 99));
}

/// Changes the world hundreds of times between steps, also to invalid numbers. The simulation must continue.
TEST_F(ContactsTest, SurviveAnyOrderOfChanges) {
  MakeGround([](float x, float z) { return 0.3f * std::sin(x + z); });
  std::vector<Ref<Rigidbody>> bodies;
  // The index stays inside the list because the integer Range leaves out its upper end. The list
  // must not be empty, which the switch ensures by adding bodies while there are fewer than 10.
  auto any = [&] { return bodies[Random::Range(0, static_cast<int>(bodies.size()))]; };
  constexpr float nan = std::numeric_limits<float>::quiet_NaN();
  for (int round = 0; round < 1500; ++round) {
    Vector3 place{Random::Range(-5.0f, 5.0f), Random::Range(1.0f, 8.0f), Random::Range(-5.0f, 5.0f)};
    switch (bodies.size() < 10 ? 0 : Random::Range(0, 14)) {
      case 0:
        bodies.push_back(round % 2 ? MakeBody(place) : MakeBody<SphereCollider>(place));
        bodies.back()->GetGameObject()->AddComponent<Ear>();
        break;
      case 1:
        Object::DestroyImmediate(any()->GetGameObject());
        break;
      case 2:
        // Destroys the Rigidbody alone; its object and collider stay in the world.
        Object::DestroyImmediate(any());
        break;
      case 3: {
        auto below = any()->GetTransform(), above = any()->GetTransform();
        // Skips a parent that is itself below the chosen object, as this would close a loop in the
        // hierarchy.
        if (!above->IsChildOf(below)) below->SetParent(above);
        break;
      }
      case 4:
        any()->GetGameObject()->SetActive(round % 2);
        break;
      case 5:
        // Every third round gives a number from -4 to 35, so it can lie on either side of the
        // valid layers 0 to 31.
        any()->GetGameObject()->Layer = round % 3 ? 0 : round % 40 - 4;
        break;
      case 6:
        any()->IsKinematic = round % 2;
        break;
      case 7:
        any()->SetVelocity({round % 5 ? 30.0f : nan, 0, 0});
        break;
      case 8:
        any()->SetPosition(round % 5 ? place : Vector3(nan, 0, 1e30f));
        break;
      case 9:
        any()->GetTransform()->SetLocalScale(round % 5 ? Vector3::One : Vector3(0, nan, -1));
        break;
      case 10:
        any()->SetMass(round % 5 ? 1 : -nan);
        break;
      case 11:
        any()->SetInertiaTensor(round % 5 ? Vector3::One : Vector3(0, -1, nan));
        break;
      case 12:
        for (auto& collider : any()->GetComponentsInChildren<Collider>()) collider->IsTrigger = round % 2;
        break;
      default:
        any()->AddForceAtPosition(place * 100, place);
    }
    // Destroying an object also takes the bodies below it, so several references can become null
    // at once. They must go before any() picks one in the next round.
    std::erase(bodies, nullptr);
    Steps(1);
  }
  auto box = MakeBody({0, 30, 0});
  Steps(30);
  // After 30 steps, or 0.6 s, a free body falls at 5.9 m/s. This shows that a new body still moves
  // normally after all the invalid values.
  EXPECT_NEAR(box->Velocity().Y, -9.81f * 0.6f, 0.1f);
}

TEST_F(ContactsTest, CanBeSentByTests) {
  auto floor = MakeFloor();
  auto body = MakeBody({0, 50, 0});
  auto ear = body->GetGameObject()->AddComponent<Ear>();
  auto collider = body->GetComponent<BoxCollider>();
  // The body is 50 m above the floor and no step runs, so the callbacks can only come from these
  // three calls.
  Collide(collider, floor, {{1, 2, 3}, {4, 5, 6}}, Vector3::Right, 7);
  Enter(floor, collider);
  Leave(floor, collider);
  EXPECT_EQ(ear->Heard, "Eex");
  // The relative velocity is the given direction times the given speed: (1, 0, 0) * 7.
  EXPECT_EQ(ear->Collisions[0].RelativeVelocity, Vector3(7, 0, 0));
  EXPECT_EQ(ear->Collisions[0].Contacts[1].Point, Vector3(4, 5, 6));
}

/// Two runs give exactly the same result, even if other code ran before.
TEST(ContactsRepeat, EveryRunGivesTheSameResult) {
  auto run = [] {
    // The runtime is created inside the run, with a fixed seed, so both runs draw the same random
    // places, spins and forces.
    Runtime runtime({.Seed = 7});
    MakeGround([](float x, float z) { return std::sin(x) * std::cos(0.7f * z); });
    std::vector<Ref<Rigidbody>> bodies;
    for (int i = 0; i < 30; ++i) {
      Vector3 place{Random::Range(-4.0f, 4.0f), Random::Range(2.0f, 12.0f), Random::Range(-4.0f, 4.0f)};
      bodies.push_back(i % 3 ? MakeBody(place) : MakeBody<SphereCollider>(place));
      bodies.back()->SetAngularVelocity(Random::InsideUnitSphere() * 5);
    }
    std::vector<std::uint32_t> bits;
    for (int step = 0; step < 200; ++step) {
      bodies[step % 30]->AddForce(Random::OnUnitSphere() * 50);
      runtime.FixedStep();
    }
    for (auto& body : bodies) {
      for (float value : {body->Position().X, body->Position().Y, body->Rotation().W, body->Velocity().Z}) {
        // Comparing bits demands equality to the last digit and also works for NaN, which never
        // equals itself as a float.
        bits.push_back(std::bit_cast<std::uint32_t>(value));
      }
    }
    return bits;
  };
  auto first = run();
  auto noise = std::make_unique<std::vector<char>>(12345);  // changes the memory addresses of the second run
  {
    // Another world runs and ends between the two runs. State that outlived its Runtime would show
    // up as a difference in the second result.
    Runtime other;
    MakeBody({});
    other.FixedStep();
  }
  EXPECT_EQ(run(), first);
}
