/*
 * Checks the guarded physics helpers against a bare runtime, without a battle world. The fixture
 * builds box objects, and the tests call the helpers on them and read back bodies, transforms, ray
 * hits and layers. No physics step is run, so forces stay in the accumulators and positions change
 * only through direct calls. The last test changes the collision matrix itself and expects the
 * start-up check to notice it.
 */
#include "battle/vehicle/safe_physics.h"

#include <gtest/gtest.h>

#include "battle/vehicle/collision_layers.h"
#include "net/movement/movement_packet.h"
#include "platform/physics/layers.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

constexpr float NaN = std::numeric_limits<float>::quiet_NaN();

class PhysicsUtilTest : public testing::Test {
 protected:
  // The default layer 11 matches the ray mask 1 << 11 used below. The collider keeps its default
  // size, which puts its faces 0.5 from the given place.
  Ref<GameObject> Box(const Vector3& place, int layer = 11) {
    return GameObject::Create("Box", [&](GameObject& object) {
      object.GetTransform()->SetPosition(place);
      object.Layer = layer;
      object.AddComponent<BoxCollider>();
    });
  }

  Runtime runtime;
};

}  // namespace

TEST_F(PhysicsUtilTest, IgnoresValuesThatAreNotFinite) {
  Rigidbody& body = *Box({1, 2, 3})->AddComponent<Rigidbody>();
  Transform& transform = *body.GetTransform();
  // One bad part is enough to spoil a vector, so each axis gets its turn, with NaN and both
  // infinities.
  for (const Vector3& bad : {Vector3(NaN, 0, 0), Vector3(0, Mathf::Infinity, 0), Vector3(0, 0, -Mathf::Infinity)}) {
    PhysicsUtil::AddForceAtPositionSafe(body, bad, {});
    PhysicsUtil::AddForceAtPositionSafe(body, Vector3::One, bad);
    PhysicsUtil::AddForceSafe(body, bad);
    PhysicsUtil::AddTorqueSafe(body, bad);
    PhysicsUtil::AddTorqueSafe(body, bad.X, bad.Y, bad.Z);
    PhysicsUtil::AddRelativeTorqueSafe(body, bad);
    PhysicsUtil::SetVelocitySafe(body, bad);
    PhysicsUtil::SetAngularVelocitySafe(body, bad);
    PhysicsUtil::SetPositionSafe(transform, bad);
    PhysicsUtil::SetLocalPositionSafe(transform, bad);
    PhysicsUtil::SetLocalEulerAnglesSafe(transform, bad);
    // The other two parts are zero, so the sum is the bad value itself and gives a quaternion with
    // one bad part.
    PhysicsUtil::SetRotationSafe(transform, {0, 0, 0, bad.X + bad.Y + bad.Z});
    PhysicsUtil::SetLocalRotationSafe(transform, {bad.X + bad.Y + bad.Z, 0, 0, 1});
  }
  // A single value that got through would still show here, since no step has consumed the
  // accumulated force and torque.
  EXPECT_TRUE(body.AccumulatedForce().Equals(Vector3::Zero));
  EXPECT_TRUE(body.AccumulatedTorque().Equals(Vector3::Zero));
  EXPECT_TRUE(body.Velocity().Equals(Vector3::Zero));
  EXPECT_TRUE(body.AngularVelocity().Equals(Vector3::Zero));
  EXPECT_TRUE(transform.Position().Equals({1, 2, 3}));
  EXPECT_TRUE(transform.Rotation().Equals(Quaternion::Identity));

  PhysicsUtil::SetVelocitySafe(body, {0, 0, 5});
  EXPECT_EQ(body.Velocity().Z, 5);
  // Velocity must not be written to a kinematic body, so the 7 has to be dropped even though it is
  // finite.
  body.IsKinematic = true;
  PhysicsUtil::SetVelocitySafe(body, {0, 0, 7});
  EXPECT_NE(body.Velocity().Z, 7);
}

TEST_F(PhysicsUtilTest, ChecksEveryPartOfAMovementState) {
  MovementState sound{.Orientation = Quaternion::Identity};
  EXPECT_TRUE(PhysicsUtil::IsValidMovementState(sound));
  for (int part = 0; part < 4; ++part) {
    // Starting from a fresh copy leaves exactly one bad part, so a check that skips that part
    // fails under its own number.
    MovementState state = sound;
    (part == 0   ? state.Position.X
     : part == 1 ? state.Velocity.Y
     : part == 2 ? state.AngularVelocity.Z
                 : state.Orientation.W) = NaN;
    EXPECT_FALSE(PhysicsUtil::IsValidMovementState(state)) << part;
  }
}

TEST_F(PhysicsUtilTest, RaysPassThroughIgnoredObjects) {
  std::vector<Ref<GameObject>> boxes{Box({0, 0, 5}), Box({0, 0, 10})};
  RaycastHit hit;
  auto cast = [&](const std::vector<Ref<GameObject>>* ignored) {
    // A miss becomes -1, which no real distance can be.
    return PhysicsUtil::RaycastIgnoring({}, Vector3::Forward, hit, 100, 1 << 11, ignored) ? hit.Distance : -1;
  };
  std::vector<Ref<GameObject>> first{boxes[0]}, none;
  // The near face of the box at 5 is at 4.5. A null list and an empty list must both ignore
  // nothing.
  EXPECT_EQ(cast(nullptr), 4.5f);
  EXPECT_EQ(cast(&none), 4.5f);
  EXPECT_EQ(cast(&first), 9.5f);
  EXPECT_EQ(cast(&boxes), -1);
  // The earlier casts filled this hit, so an empty collider shows that a miss clears the old
  // result.
  EXPECT_FALSE(hit.Collider);
}

TEST_F(PhysicsUtilTest, FindsTheFarSideOfTheNearestObject) {
  Box({0, 0, 5});
  Box({0, 0, 10});
  RaycastHit hit;
  // The direction has length 3, yet the hit must be in world units. The box at 5 ends at 5.5; an
  // answer of 10.5 would mean that the farther box was taken.
  EXPECT_TRUE(PhysicsUtil::RaycastFromFarSide({}, {0, 0, 3}, hit, 20, 1 << 11, true));
  EXPECT_FLOAT_EQ(hit.Point.Z, 5.5f);
  EXPECT_TRUE(PhysicsUtil::RaycastFromFarSide({}, {0, 0, 3}, hit, 20, 1 << 11, false));
  EXPECT_FLOAT_EQ(hit.Point.Z, 4.5f);
  EXPECT_FALSE(PhysicsUtil::RaycastFromFarSide({}, Vector3::Up, hit, 20, 1 << 11, true));
}

TEST_F(PhysicsUtilTest, MovesTreesToALayerExceptMarkedObjects) {
  Ref<GameObject> root = Box({}), child = root->Child("Child"), grandChild = child->Child("GrandChild");
  child->AddComponent<KeepLayerMarker>();
  child->Layer = 5;
  PhysicsUtil::SetLayerRecursively(root, 20);
  EXPECT_EQ(root->Layer, 20);
  // The marker protects just its own object: the grandchild below it still moves to layer 20.
  EXPECT_EQ(child->Layer, 5);
  EXPECT_EQ(grandChild->Layer, 20);
}

TEST_F(PhysicsUtilTest, LayerOverrideEndsWithItsScope) {
  Ref<GameObject> a = Box({}, 11), b = Box({}, 20);
  {
    // If the second entry for a saved the already changed layer as the original, a could not
    // return to 11.
    LayerOverride hidden({a, b, a});  // one object is in the list twice, once for each of its colliders
    EXPECT_EQ(a->Layer + b->Layer, 4);
    // Locals are destroyed in reverse order, so this inner override ends first and the outer one
    // then restores 20.
    SecondaryLayerOverride seen({b});
    EXPECT_EQ(b->Layer, 23);
  }
  EXPECT_EQ(a->Layer, 11);
  EXPECT_EQ(b->Layer, 20);
}

TEST_F(PhysicsUtilTest, TheCollisionMatrixIsCheckedAtStart) {
  PhysicsLayers::SetupCollisionMatrix();
  Layers().SetCollides(3, 11, true);  // layer 3 has no name, so it is not checked
  PhysicsLayers::VerifyCollisionMatrix();
  // The first setup call passed, so throwing now shows that setup compares the current matrix and
  // does not just overwrite this pair.
  Layers().SetCollides(11, 15, false);
  EXPECT_THROW(PhysicsLayers::SetupCollisionMatrix(), InvalidOperationError);
}
