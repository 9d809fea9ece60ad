/*
 * Checks the mathematics of vectors, quaternions, matrices, bounds, rays and planes. Some tests
 * compare with values worked out by hand. Others draw random input and check a rule that must hold
 * for it, such as an inverse that undoes its matrix. The edge cases are mostly those that would
 * divide by zero: vectors without length, parallel directions and flat boxes.
 */
#include <gtest/gtest.h>

#include "platform/core/errors.h"
#include "platform/core/geometry.h"
#include "platform/core/random.h"

using namespace platform;

namespace {

void ExpectNear(const Vector3& a, const Vector3& b, float tolerance = 1e-4f) {
  EXPECT_LE(Vector3::Distance(a, b), tolerance) << a.ToText("F5") << " instead of " << b.ToText("F5");
}

// The axis has length 1 and the angle covers the full circle, so any orientation can come up.
Quaternion AnyRotation() { return Quaternion::AngleAxis(Random::Range(0.0f, 360.0f), Random::OnUnitSphere()); }

}  // namespace

TEST(Vector, VeryShortVectorsHaveNoDirection) {
  // Equals compares exactly. A length of 1e-5 still counts as zero, twice that gives a full unit
  // vector.
  EXPECT_TRUE(Vector3(1e-5f, 0, 0).Normalized().Equals(Vector3::Zero));
  EXPECT_TRUE(Vector3(2e-5f, 0, 0).Normalized().Equals(Vector3::Right));
  EXPECT_TRUE(Vector2().Normalized().Equals(Vector2::Zero));
  // Zero instead of NaN, although the zero vector has no direction.
  EXPECT_EQ(Vector3::Angle(Vector3::Zero, Vector3::Up), 0);
}

TEST(Vector, NearlyEqualVectorsAreEqual) {
  // The operator allows a distance of about 1e-5: 0.000009 passes and 0.00002 does not.
  EXPECT_TRUE(Vector3(1, 0, 0) == Vector3(1.000009f, 0, 0));
  EXPECT_FALSE(Vector3(1, 0, 0) == Vector3(1.00002f, 0, 0));
  EXPECT_FALSE(Vector3(1, 0, 0).Equals({1.000009f, 0, 0}));
  float nan = std::nanf("");
  // The operator follows the rule that NaN equals nothing, while Equals finds a vector equal to
  // itself.
  EXPECT_FALSE(Vector3(nan, 0, 0) == Vector3(nan, 0, 0));
  EXPECT_TRUE(Vector3(nan, 0, 0).Equals({nan, 0, 0}));
}

TEST(Vector, MeasuresAnglesInterpolatesAndProjects) {
  EXPECT_FLOAT_EQ(Vector3::Angle(Vector3::Up, {1, 1, 0}), 45);
  EXPECT_FLOAT_EQ(Vector3::SignedAngle(Vector3::Forward, Vector3::Right, Vector3::Up), 90);
  EXPECT_FLOAT_EQ(Vector2::SignedAngle(Vector2::Right, Vector2::Down), -90);
  // The direction turns halfway and the length is interpolated separately: between 2 and 4 it is
  // 3.
  ExpectNear(Vector3::Slerp({2, 0, 0}, {0, 4, 0}, 0.5f), Vector3(1, 1, 0).Normalized() * 3);
  // Opposite directions have no unique path between them, but the length must not collapse to 0
  // midway.
  EXPECT_NEAR(Vector3::Slerp(Vector3::Up, Vector3::Down, 0.5f).Magnitude(), 1, 1e-5f);
  ExpectNear(Vector3::MoveTowards({0, 0, 0}, {0, 0, 5}, 2), {0, 0, 2});
  EXPECT_TRUE(Vector3::MoveTowards({0, 0, 0}, {0, 0, 5}, 9).Equals({0, 0, 5}));
  // Without a normal there is no plane, so the vector comes back unchanged. The next check shows
  // that a normal need not have length 1.
  EXPECT_TRUE(Vector3::ProjectOnPlane({1, 2, 3}, Vector3::Zero).Equals({1, 2, 3}));
  ExpectNear(Vector3::ProjectOnPlane({1, 2, 3}, {0, 5, 0}), {1, 0, 3});
  // The tangent starts as zero, so a perpendicular direction has to be chosen for it.
  Vector3 normal(0, 3, 0), tangent;
  Vector3::OrthoNormalize(normal, tangent);
  EXPECT_FLOAT_EQ(tangent.Magnitude(), 1);
  EXPECT_FLOAT_EQ(Vector3::Dot(normal, tangent), 0);
}

TEST(Vector, SmoothDampDoesNotOvershoot) {
  Vector3 place, velocity, target(10, 0, 0);
  for (int i = 0; i < 200; ++i) {
    Vector3 next = Vector3::SmoothDamp(place, target, velocity, 0.3f, Mathf::Infinity, 0.02f);
    EXPECT_GE(next.X, place.X);
    EXPECT_LE(next.X, 10);
    place = next;
    // The 15th step ends at 15 * 0.02 = 0.3 seconds, the smooth time. The formula gives about
    // 0.594 of the way, that is 5.9 of 10.
    if (i == 14) {
      EXPECT_NEAR(place.X, 6, 0.7f);  // after one smooth time: 1 - 3 / e²
    }
  }
  ExpectNear(place, target, 1e-3f);
  // Forgets the earlier motion, so that the speed limit is tested from rest.
  velocity = {};
  EXPECT_LE(Vector3::SmoothDamp({}, {1000, 0, 0}, velocity, 0.3f, 5, 0.02f).X, 5 * 0.02f);
  // A time step of 0 must not lead to a division by zero.
  EXPECT_TRUE(Vector3::SmoothDamp(place, place, velocity, 0.3f, Mathf::Infinity, 0).Equals(place));
}

TEST(Quaternion, EulerTurnsAboutZThenXThenY) {
  ExpectNear(Quaternion::Euler(0, 90, 0) * Vector3::Forward, Vector3::Right);
  ExpectNear(Quaternion::Euler(90, 0, 0) * Vector3::Forward, Vector3::Down);
  ExpectNear(Quaternion::Euler(0, 0, 90) * Vector3::Right, Vector3::Up);
  for (int i = 0; i < 500; ++i) {
    Vector3 angles(Random::Range(-180.0f, 180.0f), Random::Range(-180.0f, 180.0f), Random::Range(-180.0f, 180.0f));
    Quaternion whole = Quaternion::Euler(angles);
    // The rightmost factor acts first, so this turns about Z, then X, then Y.
    Quaternion steps = Quaternion::AngleAxis(angles.Y, Vector3::Up) * Quaternion::AngleAxis(angles.X, Vector3::Right) *
                       Quaternion::AngleAxis(angles.Z, Vector3::Forward);
    // q and -q are the same rotation, hence the absolute value.
    EXPECT_GT(std::fabs(Quaternion::Dot(whole, steps)), 0.99999f);
    // Compares rotations instead of angles, because different angles can describe the same
    // rotation.
    Quaternion again = Quaternion::Euler(whole.EulerAngles());
    EXPECT_GT(std::fabs(Quaternion::Dot(whole, again)), 0.99999f);
  }
}

TEST(Quaternion, ReadsAnglesBack) {
  // With X at 90 or 270 degrees, Y and Z turn about the same axis, and just their combination can
  // be read back. Those two cases have Z = 0, so the expected split is clear.
  for (Vector3 angles : {Vector3(30, 45, 60), Vector3(350, 180, 10), Vector3(0, 0, 0), Vector3(89, 300, 0),
                         Vector3(90, 70, 0), Vector3(270, 10, 0)}) {
    Vector3 back = Quaternion::Euler(angles).EulerAngles() - angles;
    // The remainder treats 359.99 and 0 as neighbours.
    for (float difference : {back.X, back.Y, back.Z})
      EXPECT_NEAR(std::remainder(difference, 360), 0, 0.01f) << angles.ToText();
  }
  // Adding 360 to a tiny negative angle rounds to exactly 360 in a float, which would be outside
  // the range.
  Vector3 tiny = Quaternion::Euler(-1e-7f, 0, 0).EulerAngles();
  EXPECT_LT(tiny.X, 360);
  EXPECT_TRUE(Quaternion().EulerAngles().Equals(Vector3::Zero));
}

TEST(Quaternion, LookRotationAndFromToRotationWork) {
  ExpectNear(Quaternion::LookRotation({1, 0, 1}) * Vector3::Forward, Vector3(1, 0, 1).Normalized());
  EXPECT_TRUE(Quaternion::LookRotation(Vector3::Zero).Equals(Quaternion::Identity));
  // The direction is parallel to the up vector, or exactly backwards.
  for (Vector3 along : {Vector3::Up, Vector3::Down, Vector3::Back}) {
    // Forward and up are parallel, so their cross product is zero and gives no right axis. The
    // result must still be a rotation of length 1.
    Quaternion turn = Quaternion::LookRotation(along * 3, along);
    ExpectNear(turn * Vector3::Forward, along);
    EXPECT_NEAR(Quaternion::Dot(turn, turn), 1, 1e-5f);
    // For opposite directions any perpendicular axis would do, so just the turned vector is
    // checked.
    ExpectNear(Quaternion::FromToRotation(along, -along) * along, -along);
  }
  for (int i = 0; i < 500; ++i) {
    Vector3 from = Random::OnUnitSphere() * 7, to = Random::OnUnitSphere();
    Quaternion turn = Quaternion::FromToRotation(from, to);
    // A rotation keeps the length 7 of the start vector, so the target is scaled to match.
    ExpectNear(turn * from, to * 7, 1e-3f);
    EXPECT_NEAR(Quaternion::Angle(Quaternion::Identity, turn), Vector3::Angle(from, to), 0.1f);
    Quaternion look = Quaternion::LookRotation(to);
    ExpectNear(look * Vector3::Forward, to);
    EXPECT_NEAR((look * Vector3::Right).Y, 0, 1e-4f);  // the result is not tilted sideways
    EXPECT_GE((look * Vector3::Up).Y, -1e-4f);
  }
}

TEST(Quaternion, SlerpTakesTheShorterWay) {
  Quaternion a = Quaternion::Euler(0, 350, 0), b = Quaternion::Euler(0, 30, 0);
  // The short way from 350 to 30 degrees is 40 degrees through 0, and a quarter of it ends exactly
  // at 0.
  ExpectNear(Quaternion::Slerp(a, b, 0.25f) * Vector3::Forward, Vector3::Forward);
  // Twice the 40 degrees, counted from 350, is 430, that is 70.
  ExpectNear(Quaternion::SlerpUnclamped(a, b, 2) * Vector3::Forward, Quaternion::Euler(0, 70, 0) * Vector3::Forward);
  // Differences this small are treated as none, in line with the operator below.
  EXPECT_EQ(Quaternion::Angle(a, Quaternion::Euler(0, 350.05f, 0)), 0);
  EXPECT_TRUE(a == Quaternion::Euler(0, 350.05f, 0));
}

TEST(Matrix4x4, InverseUndoesPoses) {
  for (int i = 0; i < 200; ++i) {
    Vector3 place = Random::InsideUnitSphere() * 100, point = Random::InsideUnitSphere() * 100;
    // The negative Z mirrors the space, and no factor is near zero, so an inverse exists.
    Vector3 scale(Random::Range(0.1f, 3.0f), Random::Range(0.1f, 3.0f), -Random::Range(0.1f, 3.0f));
    Quaternion turn = AnyRotation();
    Matrix4x4 pose = Matrix4x4::TRS(place, turn, scale);
    // The point is scaled first, then turned, then moved.
    ExpectNear(pose.MultiplyPoint3x4(point), turn * Vector3::Scale(point, scale) + place, 1e-3f);
    ExpectNear(pose.Inverse().MultiplyPoint(pose.MultiplyPoint(point)), point, 5e-3f);
    ExpectNear((pose * pose).MultiplyPoint3x4(point), pose.MultiplyPoint3x4(pose.MultiplyPoint3x4(point)), 1e-2f);
  }
}

TEST(Matrix4x4, SingularMatricesHaveZeroAsInverse) {
  Matrix4x4 flat = Matrix4x4::TRS({1, 2, 3}, Quaternion::Euler(10, 20, 30), {1, 0, 1});
  Matrix4x4 twice = Matrix4x4::Identity;
  twice.SetRow(0, {0.1f, 0.2f, 0.3f, 0.4f});
  twice.SetRow(1, {0.3f, 0.7f, 0.9f, 1.2f});
  // Adds zero times the second row, so the third row equals the first and the matrix is singular
  // without containing a row of zeros.
  twice.SetRow(2, Vector4(0.1f, 0.2f, 0.3f, 0.4f) + Vector4(0.3f, 0.7f, 0.9f, 1.2f) * 0);
  for (auto& m : {flat, twice, Matrix4x4::Zero}) EXPECT_TRUE(m.Inverse() == Matrix4x4::Zero);
  // The determinant is only about 1e-18, but the matrix can be inverted. A fixed limit on the
  // determinant would reject it.
  EXPECT_FALSE(Matrix4x4::Scale({1e-6f, 1e-6f, 1e-6f}).Inverse() == Matrix4x4::Zero);
  EXPECT_THROW(flat(4, 0), IndexError);
}

TEST(Matrix4x4, ProjectsDepthFromMinusOneToOne) {
  Matrix4x4 lens = Matrix4x4::Perspective(90, 2, 0.5f, 100);
  ExpectNear(lens.MultiplyPoint({0, 0, -0.5f}), {0, 0, -1});
  // The camera looks along -Z. At distance 100 an angle of 90 degrees shows 100 upwards, and the
  // aspect of 2 gives 200 sideways, so this is the far corner.
  ExpectNear(lens.MultiplyPoint({200, 100, -100}), {1, 1, 1});
  Matrix4x4 flat = Matrix4x4::Ortho(-2, 6, 1, 3, 1, 11);
  ExpectNear(flat.MultiplyPoint({6, 1, -11}), {1, -1, 1});
}

TEST(Bounds, IntersectsRays) {
  // The box reaches from -1 to 1. A start inside gives 0, touching the surface at Y = 1 is a hit,
  // and a box behind the start is a miss. The direction (1, -1, 0) is not of length 1, yet the
  // distance is in world units: 3 along both axes gives 3√2.
  struct {
    Vector3 Origin, Direction;
    float Distance;  // -1 if the ray misses
  } cases[] = {{{0, 0, -5}, Vector3::Forward, 4}, {{0, 0, 0}, Vector3::Up, 0},
               {{0, 0, 5}, Vector3::Forward, -1}, {{0, 1.1f, -5}, Vector3::Forward, -1},
               {{0, 1, -5}, Vector3::Forward, 4}, {{-4, 4, 0}, {1, -1, 0}, 3 * std::sqrt(2.0f)},
               {{5, 0, 0}, Vector3::Zero, -1}};
  for (auto& c : cases) {
    float distance = -1;
    bool hit = Bounds({}, {2, 2, 2}).IntersectRay({c.Origin, c.Direction}, distance);
    EXPECT_EQ(hit, c.Distance >= 0) << c.Origin.ToText();
    // A miss replaces the initial -1 with 0.
    EXPECT_FLOAT_EQ(distance, hit ? c.Distance : 0);
  }
  float distance;
  EXPECT_TRUE(Bounds({0, 0, 3}, {2, 2, 0}).IntersectRay({{}, Vector3::Forward}, distance));  // a box without thickness
  EXPECT_EQ(distance, 3);
}

TEST(Bounds, GrowsAndMeasures) {
  Bounds box({1, 1, 1}, {2, 2, 2});
  // The box reaches from 0 to 2, so the point is 2 away in X and 1 in Y: 4 + 1 = 5.
  EXPECT_EQ(box.SqrDistance({4, 3, 1}), 5);
  EXPECT_EQ(box.SqrDistance({1, 2, 1}), 0);
  // Boxes that share just a face, here at X = 2, intersect.
  EXPECT_TRUE(box.Intersects({{3, 1, 1}, {2, 2, 2}}));
  EXPECT_FALSE(box.Intersects({{3.1f, 1, 1}, {2, 2, 2}}));
  box.Encapsulate({-2, 1, 5});
  EXPECT_TRUE(box == Bounds({0, 1, 2.5f}, {4, 2, 5}));
}

TEST(GeometryUtility, FindsBoundsThatTheCameraSees) {
  // The camera stands at Z = -10 and looks along +Z. The scale of -1 is needed because the
  // projection looks along -Z, and the inverse leads from the world to the camera.
  Matrix4x4 toCamera = Matrix4x4::TRS({0, 0, -10}, Quaternion::Identity, {1, 1, -1}).Inverse();
  auto planes = GeometryUtility::CalculateFrustumPlanes(Matrix4x4::Perspective(90, 1, 1, 100) * toCamera);
  // At Z = 1, the back of the box, the view is 11 wide to each side. The box at 10.9 begins at 9.9
  // and is seen, the one at 12.5 begins at 11.5 and is not. The far plane is at Z = 90.
  struct {
    Vector3 Center;
    bool IsSeen;
  } cases[] = {
      {{0, 0, 0}, true}, {{0, 0, -12}, false}, {{10.9f, 0, 0}, true}, {{12.5f, 0, 0}, false}, {{0, 0, 95}, false}};
  for (auto& c : cases)
    EXPECT_EQ(GeometryUtility::TestPlanesAABB(planes, {c.Center, {2, 2, 2}}), c.IsSeen) << c.Center.ToText();
  EXPECT_FLOAT_EQ(planes[4].GetDistanceToPoint({0, 0, -4}), 5);  // near plane, in metres
}

TEST(Plane, IntersectsRays) {
  // The normal is 3 long, but distances come out in world units: the plane is at Y = 2, so the ray
  // from Y = 5 travels 3.
  Plane ground(Vector3::Up * 3, Vector3(5, 2, 5));
  float distance;
  EXPECT_TRUE(ground.Raycast({{0, 5, 0}, Vector3::Down}, distance));
  EXPECT_FLOAT_EQ(distance, 3);
  EXPECT_FALSE(ground.Raycast({{0, 5, 0}, Vector3::Up}, distance));
  EXPECT_FALSE(ground.Raycast({{0, 5, 0}, Vector3::Right}, distance));
  // The last ray is parallel to the plane, and its distance is reported as 0.
  EXPECT_EQ(distance, 0);
}
