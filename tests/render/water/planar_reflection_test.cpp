/*
 * Checks that a tilted plane mirrors the point (0, 0, 5) to (1, 1, 5) and that zero has sign 0.
 */
#include "render/water/planar_reflection.h"

#include "render/water/water_scene.h"

using namespace test;

TEST(PlanarReflection, ReflectsInAnyPlane) {
  const MirrorPlane plane{{1, 0, 0}, Vector3(1, 1, 0).Normalized()};
  EXPECT_EQ(PlanarReflection::ReflectionMatrix(plane.Equation()).MultiplyPoint({0, 0, 5}), Vector3(1, 1, 5));
  EXPECT_EQ(PlanarReflection::Sign(0), 0);
}
