/*
 * Checks that a cubic Bezier curve starts and ends at its outer points and that the general
 * evaluation agrees with the cubic formula.
 */
#include "services/math/bezier.h"

#include <gtest/gtest.h>

using namespace game;

TEST(Bezier, CurveRunsFromTheFirstPointToTheLast) {
  EXPECT_EQ(Bezier::Quadratic(0.5f, 0.0f, 1.0f, 0.0f), 0.5f);
  std::array points{Vector3(1, 0, 0), Vector3(2, 5, 0), Vector3(3, -4, 1), Vector3(8, 0, 2)};
  auto cubic = [&](float t) { return Bezier::Cubic(t, points[0], points[1], points[2], points[3]); };
  EXPECT_EQ(cubic(0), points[0]);
  EXPECT_EQ(cubic(1), points[3]);
  Vector3 expected = cubic(0.3f);
  // The two ways may round differently, hence the tolerance.
  EXPECT_LT(Vector3::Distance(Bezier::Evaluate<Vector3>(0.3f, points), expected), 1e-5f);
}
