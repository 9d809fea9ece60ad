/*
 * Checks the motion of rigid bodies against values worked out by hand, using boxes from MakeBody
 * that float free of gravity unless a test enables it. Forces and velocities act in the next
 * FixedStep, which covers 0.02 s, whereas Frame and Advance pass time and run the steps that fall
 * due. Between steps, an interpolated body reports a pose that lags behind its real one, and a
 * StepPoses object gives access to the real poses while it lives.
 */
#include <gtest/gtest.h>

#include "platform/graphics/mesh.h"
#include "platform/physics/drawn_poses.h"
#include "platform/physics/physics.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

constexpr float Step = 0.02f;

/// Creates a box of 5 kg that measures 1 x 2 x 3 m. Gravity and damping do not affect it.
Ref<Rigidbody> MakeBody(const Vector3& position = {}) {
  auto object = GameObject::Create("Body", [&](GameObject& o) {
    o.AddComponent<BoxCollider>()->Size = {1, 2, 3};
    auto body = o.AddComponent<Rigidbody>();
    body->SetMass(5);
    body->UseGravity = false;
    body->AngularDamping = 0;
    o.GetTransform()->SetPosition(position);
  });
  return object->GetComponent<Rigidbody>();
}

class BodiesTest : public testing::Test {
 protected:
  Runtime runtime;
};

}  // namespace

TEST_F(BodiesTest, GravityAndDampingFollowTheFormula) {
  auto body = MakeBody({0, 100, 0});
  body->UseGravity = true;
  body->LinearDamping = 0.5f;
  body->AngularDamping = 2;
  body->SetAngularVelocity({0, 3, 0});
  double height = 100, speed = 0, turn = 3, angle = 0;
  for (int i = 0; i < 100; ++i) {
    body->AddForce({10, 0, 0});
    runtime.FixedStep();
    // A step accelerates first, then damps, then moves with the new speed. The first one gives
    // -0.1962 * 0.99 = -0.1942 m/s, and another order would drift away from these sums.
    speed = (speed - 9.81 * Step) * (1 - 0.5 * Step);
    height += speed * Step;
    turn *= 1 - 2 * Step;
    angle += turn * Step;
  }
  EXPECT_NEAR(body->Velocity().Y, speed, 0.001 * std::fabs(speed));
  EXPECT_NEAR(body->Position().Y, height, 0.01);
  // This is the closed form of the same steps for 10 N / 5 kg = 2 m/s². The speed tends to 2 / 0.5
  // * 0.99 = 3.96 m/s, and 100 steps reach 63 % of it, about 2.51.
  EXPECT_NEAR(body->Velocity().X, 10.0 / 5 / 0.5 * (1 - std::pow(1 - 0.5 * Step, 100)) * (1 - 0.5 * Step), 0.01);
  EXPECT_NEAR(body->AngularVelocity().Y, turn, 0.001);
  EXPECT_NEAR(Quaternion::Angle(body->Rotation(), Quaternion::Identity), angle * Mathf::Rad2Deg, 0.1);
}

TEST_F(BodiesTest, ForcesAddUpUntilTheNextStep) {
  auto body = MakeBody({7, 8, 9});
  body->SetInertiaTensor({1, 2, 4});
  body->AddForce({5, 0, 0});
  body->AddForce({0, 1, 0}, ForceMode::Acceleration);
  body->AddForceAtPosition({0, 0, 10}, {8, 8, 9});  // 1 m next to the centre, so the force turns the body around y
  body->AddTorque({0, 0, 4});
  EXPECT_EQ(body->Velocity(), Vector3::Zero);
  // The acceleration is multiplied by the mass and so counts as 5 N. The lever (1, 0, 0) crossed
  // with the force (0, 0, 10) gives the torque of -10 around y.
  EXPECT_EQ(body->AccumulatedForce(), Vector3(5, 5, 10));
  EXPECT_EQ(body->AccumulatedTorque(), Vector3(0, -10, 4));
  runtime.FixedStep();
  EXPECT_EQ(body->Velocity(), Vector3(1, 1, 2) * Step);
  // Each torque is divided by its part of the tensor: -10 / 2 = -5 and 4 / 4 = 1.
  EXPECT_EQ(body->AngularVelocity(), Vector3(0, -5, 1) * Step);
  EXPECT_EQ(body->AccumulatedForce(), Vector3::Zero);
  runtime.FixedStep();
  EXPECT_EQ(body->Velocity(), Vector3(1, 1, 2) * Step) << "forces act in one step only";

  body->SetAngularVelocity({0, 0, 2});
  EXPECT_EQ(body->GetPointVelocity(body->WorldCenterOfMass() + Vector3::Right), body->Velocity() + Vector3(0, 2, 0));
  body->SetAngularVelocity({0, 40, 0});
  runtime.FixedStep();
  EXPECT_NEAR(body->AngularVelocity().Magnitude(), body->MaxAngularVelocity, 1e-4f);

  body->SetRotation(Quaternion::Euler(0, 90, 0));  // forward is now +x
  body->AddRelativeForce({0, 0, 3});
  EXPECT_EQ(body->AccumulatedForce(), Vector3(3, 0, 0));
}

TEST_F(BodiesTest, TakeMassAndInertiaFromTheirColliders) {
  auto body = MakeBody();
  // A solid box has m / 12 * (y² + z²) around x, and likewise for the other axes. For 1 x 2 x 3 m
  // the sums are 13, 10 and 5.
  EXPECT_EQ(body->InertiaTensor(), Vector3(4 + 9, 1 + 9, 1 + 4) * (5 / 12.0f));
  body->SetMass(10);
  EXPECT_EQ(body->InertiaTensor(), Vector3(13, 10, 5) * (10 / 12.0f))
      << "the tensor is not fixed yet, so it follows the mass";
  runtime.FixedStep();
  body->SetMass(20);
  EXPECT_EQ(body->InertiaTensor(), Vector3(13, 10, 5) * (10 / 12.0f)) << "the first step has fixed the tensor";
  body->ResetInertiaTensor();
  EXPECT_EQ(body->InertiaTensor(), Vector3(13, 10, 5) * (20 / 12.0f));

  EXPECT_EQ(body->CenterOfMass(), Vector3::Zero);
  body->GetGameObject()->Child("Extra", [](GameObject& o) {  // of the same size, next to the body
    o.AddComponent<BoxCollider>()->Size = {1, 2, 3};
    o.GetTransform()->SetLocalPosition({1, 0, 0});
  });
  EXPECT_EQ(body->CenterOfMass(), Vector3(0.5f, 0, 0));

  std::vector<Vector3> corners;
  for (int i = 0; i < 8; ++i) corners.emplace_back(i & 1 ? 1.5f : 0.5f, i & 2 ? 1 : -1, i & 4 ? 1.5f : -1.5f);
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices(corners);
  mesh->SetTriangles(Physics::ConvexHull(corners));
  auto mirrored = body->GetGameObject()->Child("Mirrored", [&](GameObject& o) {  // of the same size, on the other side
    o.AddComponent<MeshCollider>()->SharedMesh = mesh;
    o.GetTransform()->SetLocalScale({-1, 1, 1});
  });
  // The mesh spans x = 0.5 to 1.5, and the negative scale turns this into -1.5 to -0.5. Equal
  // boxes at 0, 1 and -1 balance at 0 only if the mirrored one counts with a positive volume.
  EXPECT_NEAR(body->CenterOfMass().X, 0, 1e-5f);
  Object::DestroyImmediate(mirrored);
  body->ResetInertiaTensor();
  // The two boxes that are left form one of 2 x 2 x 3 m, hence 4 + 9 around y.
  EXPECT_NEAR(body->InertiaTensor().Y, 20 / 12.0f * (4 + 9), 1e-3f);
  body->SetCenterOfMass({0, -1, 0});
  body->SetPosition({3, 3, 3});
  EXPECT_EQ(body->WorldCenterOfMass(), Vector3(3, 2, 3));
}

TEST_F(BodiesTest, TurnAboutTheirCentreOfMass) {
  auto body = MakeBody();
  body->SetCenterOfMass({0, 0, 2});
  body->SetAngularVelocity({0, 1, 0});
  for (int i = 0; i < 100; ++i) runtime.FixedStep();
  EXPECT_NEAR(Vector3::Distance(body->WorldCenterOfMass(), {0, 0, 2}), 0, 1e-3f);
  // 100 steps at 1 rad/s make 2 rad. The origin of the body lies 2 m behind the centre of mass, so
  // it moves on a circle around it.
  EXPECT_NEAR(Vector3::Distance(body->Position(), {-2 * std::sin(2.0f), 0, 2 - 2 * std::cos(2.0f)}), 0, 0.01f);
}

TEST_F(BodiesTest, InvalidValuesStopABodyUntilTheyAreCorrected) {
  constexpr float nan = std::numeric_limits<float>::quiet_NaN();
  auto body = MakeBody(), other = MakeBody({10, 0, 0});
  other->SetVelocity({1, 0, 0});
  body->SetVelocity({nan, 1, 0});
  runtime.FixedStep();
  EXPECT_TRUE(std::isnan(body->Velocity().X));
  EXPECT_EQ(body->Position(), Vector3::Zero);
  EXPECT_NEAR(other->Position().X, 10.02f, 1e-4f);
  body->SetVelocity({1, 0, 0});
  body->SetPosition({nan, 0, 0});
  runtime.FixedStep();
  EXPECT_TRUE(std::isnan(body->Position().X));
  body->SetPosition({0, 5, 0});
  body->AddForce({nan, 0, 0});
  // The first step drops the invalid force and does not move the body. The second moves it by 1
  // m/s * 0.02 s = 0.02 m.
  runtime.FixedStep();
  runtime.FixedStep();
  EXPECT_NEAR(body->Position().X, Step, 1e-5f) << "only the step with the invalid force was skipped";
}

TEST_F(BodiesTest, FollowTheirTransformWhenKinematic) {
  auto body = MakeBody({0, 1, 0});
  body->IsKinematic = true;
  body->AddForce({100, 0, 0});
  runtime.FixedStep();
  EXPECT_EQ(body->Position(), Vector3(0, 1, 0));
  auto crate = MakeBody({0, 3.5f, 0});
  crate->UseGravity = true;
  for (int i = 0; i < 100; ++i) {  // moves up like a lift
    // The lift ends at 1.99. Both boxes are 2 m high, so the crate comes to rest with its centre 2
    // m above that of the lift.
    body->SetPosition({0, 1 + 0.01f * i, 0});
    runtime.FixedStep();
  }
  EXPECT_NEAR(crate->Position().Y, body->Position().Y + 2, 0.05f);
  body->IsKinematic = false;
  runtime.FixedStep();
  EXPECT_EQ(body->AccumulatedForce(), Vector3::Zero);
  // If the 100 N had been kept, this step would give 100 / 5 * 0.02 = 0.4 m/s.
  EXPECT_LT(body->Velocity().X, 0.01f) << "a kinematic body discards its forces";
}

TEST_F(BodiesTest, BelongToTheNearestBodyAbove) {
  auto hull = MakeBody();
  Ref<Collider> turret;
  auto child = hull->GetGameObject()->Child("Turret", [&](GameObject& o) {
    turret = o.AddComponent<SphereCollider>();
    o.Layer = 2;  // this layer does not collide with the hull
  });
  EXPECT_EQ(turret->AttachedRigidbody(), hull);
  auto own = child->AddComponent<Rigidbody>();
  EXPECT_EQ(turret->AttachedRigidbody(), own);
  own->UseGravity = false;
  own->SetVelocity({0, 0, -1});
  hull->SetVelocity({0, 0, 1});
  runtime.FixedStep();
  EXPECT_NEAR(own->Position().Z, -Step, 1e-5f) << "the body does not move with its parent";
  EXPECT_NEAR(hull->Position().Z, Step, 1e-5f);
  Object::DestroyImmediate(own);
  EXPECT_EQ(turret->AttachedRigidbody(), hull);
  child->GetTransform()->SetParent(nullptr);
  EXPECT_EQ(turret->AttachedRigidbody(), nullptr);
  // The error must be announced before the call that causes it: an object takes only one
  // Rigidbody, and adding a second returns null.
  test::ExpectErrors(1);
  EXPECT_EQ(hull->GetGameObject()->AddComponent<Rigidbody>(), nullptr);
}

TEST_F(BodiesTest, AreCopiedAndSwitchedOffWithTheirObject) {
  auto body = MakeBody();
  body->SetCenterOfMass({0, 1, 0});
  body->SetVelocity({1, 0, 0});
  auto copy = Object::Instantiate(body);
  EXPECT_EQ(copy->Mass(), 5);
  EXPECT_FALSE(copy->UseGravity);
  EXPECT_EQ(copy->CenterOfMass(), Vector3::Up);
  EXPECT_EQ(copy->Velocity(), Vector3::Zero);
  EXPECT_EQ(copy->GetComponent<BoxCollider>()->Bounds().Size(), Vector3(1, 2, 3));

  body->GetGameObject()->SetActive(false);
  EXPECT_EQ(body->Velocity(), Vector3::Zero);
  // Switching the object off has cleared the velocity, but one set while it is off is kept and
  // moves the body after it is switched on again.
  body->SetVelocity({0, 0, 1});
  runtime.FixedStep();
  EXPECT_EQ(body->Position(), Vector3::Zero);
  body->GetGameObject()->SetActive(true);
  body->DetectCollisions = false;  // because the body overlaps its copy
  runtime.FixedStep();
  EXPECT_NEAR(body->Position().Z, Step, 1e-5f);
}

TEST_F(BodiesTest, FallWhenGravityIsEnabledAfterALongRest) {
  auto body = MakeBody();
  // After two seconds without motion, the body must still react at once when a plain field
  // changes.
  runtime.Advance(2, Step);
  body->UseGravity = true;
  runtime.FixedStep();
  EXPECT_FLOAT_EQ(body->Velocity().Y, -9.81f * Step);
}

TEST_F(BodiesTest, AreInterpolatedBetweenSteps) {
  auto body = MakeBody();
  body->Interpolation = 1;
  body->SetVelocity({10, 0, 0});
  body->SetAngularVelocity({0, 1, 0});
  auto steps = MakeBody({0, 10, 0});
  steps->SetVelocity({10, 0, 0});
  constexpr float frame = 1 / 144.0f;
  runtime.Advance(0.1f, frame);
  for (int i = 0; i < 30; ++i) {
    const float before = body->Position().X, angle = body->Rotation().EulerAngles().Y;
    runtime.Frame(frame);
    // There are 2.88 frames to a step. Without interpolation, some frames would show no motion and
    // others a jump of 0.2 m.
    EXPECT_NEAR(body->Position().X - before, 10 * frame, 1e-3f);
    EXPECT_NEAR(body->Rotation().EulerAngles().Y - angle, Mathf::Rad2Deg * frame, 1e-2f);
  }
  {
    const StepPoses real;
    EXPECT_FLOAT_EQ(body->Position().X, steps->Position().X);
  }
  runtime.FixedStep();
  EXPECT_FLOAT_EQ(body->Position().X, steps->Position().X);
}

TEST_F(BodiesTest, KeepAPositionThatWasSetInAFrame) {
  auto body = MakeBody();
  body->Interpolation = 1;
  body->SetVelocity({10, 0, 0});
  runtime.Advance(0.1f, Step);
  runtime.Frame(Step / 4);
  body->SetPosition({50, 0, 0});
  runtime.Frame(Step / 4);
  EXPECT_EQ(body->Position(), Vector3(50, 0, 0));
  runtime.FixedStep();
  // The position set between two steps is also where the next step starts, which adds 10 * 0.02 =
  // 0.2 m.
  EXPECT_EQ(body->Position(), Vector3(50 + 10 * Step, 0, 0));
}

TEST_F(BodiesTest, ContinueSmoothlyFromACorrectedStep) {
  auto body = MakeBody();
  body->Interpolation = 1;
  body->SetVelocity({10, 0, 0});
  runtime.Advance(0.1f, Step);
  runtime.Frame(Step / 2);
  {
    const StepPoses real;
    body->SetPosition({50, 0, 0});
    body->SetVelocity({0, 0, 20});
  }
  // A step at 20 m/s covers 0.4 m, so the body appears 0.2 m behind its corrected position, and
  // 0.1 m a quarter of a step later. Nothing of the old path along x may show.
  EXPECT_EQ(body->Position(), Vector3(50, 0, -20 * Step / 2));  // interpolated half a step back
  runtime.Frame(Step / 4);
  EXPECT_EQ(body->Position(), Vector3(50, 0, -20 * Step / 4));
}
