/*
 * Checks the numeric helpers of MathUtil at their edges, such as ties, exact tolerances and angles
 * of half a turn, and then compares rotations, transforms and hulls with results known in another
 * way. The last test covers the weapon spread, which has to depend on its own seed and not on the
 * global random state. Tests that create objects, meshes or random numbers start a Runtime first.
 */
#include "services/math/math_util.h"

#include <gtest/gtest.h>

#include "battle/weapons/targeting/spread_pattern.h"
#include "platform/core/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;

static void ExpectNear(const Vector3& a, const Vector3& b, float tolerance = 1e-3f) {
  EXPECT_TRUE(MathUtil::ApproxEqualVector(a, b, tolerance)) << a.ToText("F5") << " " << b.ToText("F5");
}

TEST(MathUtil, AnglesWrap) {
  // The range includes -180 and excludes 180, so 180 and 540 both become -180.
  const std::pair<float, float> degrees[] = {{180, -180}, {-180, -180}, {540, -180}, {190, -170}, {-190, 170}, {0, 0}};
  for (auto [x, wrapped] : degrees) EXPECT_EQ(MathUtil::WrapAngleDegrees(x), wrapped) << x;
  // One turn is taken off, 10 - 6.28 = 3.72, which is still more than pi. The full wrap below
  // takes off two.
  EXPECT_EQ(MathUtil::WrapAngleRadiansOnce(10), 10 - MathUtil::TwoPi);
  EXPECT_NEAR(MathUtil::WrapAngleRadians(10), 10 - 2 * MathUtil::TwoPi, 1e-5);
  EXPECT_NEAR(MathUtil::WrapAngleRadians(-4), -4 + MathUtil::TwoPi, 1e-5);
}

TEST(MathUtil, MoneyIsRoundedToEvenCents) {
  // 0.125 and 0.375 are exact in binary, so they are true ties: 12.5 cents go down to 12 and 37.5
  // go up to 38, both even.
  const std::pair<double, double> cases[] = {{0.125, 0.12}, {0.375, 0.38}, {-0.125, -0.12},
                                             {0.005, 0},    {0.015, 0.02}, {1.005, 1}};
  for (auto [x, rounded] : cases) EXPECT_EQ(MathUtil::RoundToCents(x), rounded) << x;
}

TEST(MathUtil, ADifferenceOfExactlyTheToleranceIsNotEqual) {
  EXPECT_FALSE(MathUtil::ApproxEqual(1, 1, 0));
  EXPECT_EQ(MathUtil::SnapTo(0.5f, 1, 0.5f), 0.5f);
  EXPECT_EQ(MathUtil::SnapTo(0.6f, 1, 0.5f), 1);
}

TEST(MathUtil, SignsAndBitsAreRead) {
  EXPECT_EQ(MathUtil::DeadZoneSign(0.5f, 0.5f), 0);
  EXPECT_EQ(MathUtil::DeadZoneSign(-0.6f, 0.5f), -1);
  EXPECT_EQ(MathUtil::Sign(std::nanf("")), 0);
  // Bit 63 is the sign of a negative number, and it is read as 1, not as -1.
  EXPECT_EQ(MathUtil::BitAt(-1, 63), 1);
}

TEST(MathUtil, MatricesRotateLikeQuaternions) {
  const Vector3 angles{0.3f, -0.7f, 2};
  ExpectNear(MathUtil::MatrixToEuler(MathUtil::EulerMatrix(angles)), angles * Mathf::Rad2Deg);
  // With the middle angle at 90 degrees, the other two turn about the same axis and just their
  // difference can be recovered: 2 - 0.5 = 1.5 radians. It is given to the last angle, and the
  // first becomes 0.
  ExpectNear(MathUtil::MatrixToEuler(MathUtil::EulerMatrix({0.5f, Mathf::Pi / 2, 2})), {0, 90, 1.5f * Mathf::Rad2Deg});
  const Vector3 axis = Vector3(1, 2, 3).Normalized(), point{3, -1, 2};
  ExpectNear(MathUtil::AxisAngleMatrix(axis, 1).MultiplyVector(point),
             Quaternion::AngleAxis(Mathf::Rad2Deg, axis) * point);
  EXPECT_EQ(MathUtil::AxisAngleMatrix(axis, 1).M33, 0);
}

TEST(MathUtil, IntegratesRotations) {
  Quaternion q = Quaternion::Identity;
  // A thousand steps of 0.001 seconds at one radian per second add up to one radian.
  for (int i = 0; i < 1000; ++i) q = MathUtil::IntegrateRotation(q, {0, 1, 0}, 0.001f);
  EXPECT_NEAR(Quaternion::Angle(q, Quaternion::Euler(0, Mathf::Rad2Deg, 0)), 0, 0.1f);
  // A turn about an axis of the world, not of the rotated object.
  const Quaternion tilted = Quaternion::Euler(90, 0, 0);
  const Quaternion turned = MathUtil::IntegrateRotation(tilted, {0, 0.01f, 0}, 1);
  ExpectNear(turned * Vector3::Up, Quaternion::AngleAxis(0.01f * Mathf::Rad2Deg, Vector3::Up) * (tilted * Vector3::Up));
  EXPECT_TRUE(MathUtil::IntegrateRotation({}, {}, 1).Equals(Quaternion::Identity));
}

TEST(MathUtil, PointsAreConvertedBetweenObjectAndWorld) {
  Runtime runtime;
  auto object = GameObject::Create("object");
  object->GetTransform()->SetPosition({1, 2, 3});
  object->GetTransform()->SetLocalScale({2, 2, 2});
  object->GetTransform()->SetEulerAngles({0, 90, 0});
  // The point is scaled to (0, 0, 2), turned to (2, 0, 0) and then moved by (1, 2, 3).
  ExpectNear(MathUtil::TransformPoint({0, 0, 1}, object), {3, 2, 3});
  ExpectNear(MathUtil::InverseTransformPoint({3, 2, 3}, object), {0, 0, 1});
  EXPECT_THROW(MathUtil::TransformPoint({}, nullptr), NullReferenceError);
}

TEST(MathUtil, ConvexHullOfACubeHasItsEightCorners) {
  Runtime runtime;
  std::vector<Vector3> points{{0, 0, 0}, {0.2f, 0.1f, 0}};  // both points are inside the cube
  // The three bits of i choose the signs of x, y and z: 5 gives (1, -1, 1).
  for (int i = 0; i < 8; ++i) points.emplace_back(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
  Ref<Mesh> hull = MathUtil::ConvexHullMesh(points);
  EXPECT_EQ(hull->VertexCount(), 8);
  // Six faces of two triangles with three indices each make 36.
  EXPECT_EQ(hull->Triangles().size(), 36u);
  EXPECT_EQ(hull->Bounds().Size(), Vector3(2, 2, 2));
  const std::vector<Vector3> corners = hull->Vertices();
  const std::vector<int> triangles = hull->Triangles();
  for (std::size_t i = 0; i < triangles.size(); i += 3) {
    const Vector3 a = corners[triangles[i]], b = corners[triangles[i + 1]], c = corners[triangles[i + 2]];
    // The cube is centred on the origin, so a normal that faces outward points to the same side as
    // the corner a.
    EXPECT_GT(Vector3::Dot(Vector3::Cross(b - a, c - a), a), 0);  // triangles face outward
  }
}

TEST(SpreadPattern, ScattersIdenticallyForTheSameSeed) {
  Runtime runtime;
  SpreadPattern pattern;
  pattern.SpreadX = pattern.SpreadY = 10;
  pattern.Count = 5.9f;
  pattern.Seed = 7;
  Random::SetSeed(3);
  const Quaternion turn = Quaternion::Euler(0, 90, 0);
  const std::vector<Vector3> first = pattern.GenerateDirections(turn, Vector3::Forward);
  EXPECT_EQ(Random::Seed(), 3);
  // Moves the global random state on, so the equal directions below cannot come from it.
  Random::Value();
  ASSERT_EQ(first.size(), 5u);
  EXPECT_EQ(pattern.GenerateDirections(turn, Vector3::Forward), first);
  EXPECT_NE(first[0], first[1]);
  // The quarter turn takes Forward to Right, and the directions stay within the spread of 10
  // degrees around it.
  for (const Vector3& direction : first) EXPECT_LT(Vector3::Angle(direction, Vector3::Right), 10.1f);
  for (float bad : {-1.0f, 1e9f}) {  // the server can send any number
    pattern.Count = bad;
    EXPECT_EQ(pattern.GenerateDirections(turn, Vector3::Forward).size(), 1u);
  }
}
