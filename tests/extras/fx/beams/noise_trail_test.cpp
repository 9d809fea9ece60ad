/*
 * Moves a trail to see its points appear, sink and expire, then smooths fixed paths without a
 * scene.
 */
#include "extras/fx/beams/noise_trail.h"

#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"

using namespace game;

TEST(NoiseTrail, PointsAreRemovedAfterTheirLifetime) {
  Runtime runtime;
  auto trail = GameObject::Create("Smoke", [](GameObject& object) {
                 object.AddComponent<LineRenderer>();
                 // Without noise the positions are predictable.
                 object.AddComponent<NoiseTrailLine>()->NoiseAmplitude = 0;
               })->GetComponent<NoiseTrailLine>();
  // The object moves after the frame, so a frame records the position of the previous pass.
  for (int i = 1; i <= 5; ++i) {
    runtime.Frame(0.1f);
    trail->GetTransform()->SetPosition({static_cast<float>(i), 0, 0});
  }
  runtime.Frame(0.1f);
  ASSERT_EQ(trail->Points.size(), 6u);
  EXPECT_NEAR(trail->Points[0].X, 5, 1e-5f);
  // The oldest point has sunk by 0.1 in each of six frames.
  EXPECT_NEAR(trail->Points[5].Y, -0.6f, 1e-4f);
  EXPECT_EQ(trail->GetComponent<LineRenderer>()->PositionCount(), 5);
  runtime.Advance(0.45f, 0.05f);
  EXPECT_LT(trail->Points.size(), 6u);
  // The object stands still now, so no new points replace the expired ones.
  runtime.Advance(1, 0.1f);
  EXPECT_TRUE(trail->Points.empty());
  EXPECT_EQ(trail->GetComponent<LineRenderer>()->PositionCount(), 0);
}

TEST(NoiseTrail, SmoothPathsGetAdditionalPoints) {
  const std::vector<Vector3> straight{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}};
  std::vector<Vector3> path = NoiseTrailLine::BuildSmoothPath(straight, 0.5f);
  ASSERT_EQ(path.size(), 7u);  // the four given points, and the middle of each segment
  EXPECT_EQ(path[1], Vector3(0.5f, 0, 0));
  EXPECT_EQ(path.back(), straight.back());
  // Midpoints alone would give 3 + 2 = 5; the sharp corner gets more.
  EXPECT_GT(NoiseTrailLine::BuildSmoothPath({{0, 0, 0}, {1, 0, 0}, {1, 0, 1}}, 0.5f).size(), 5u);
  // Segments this short are not divided.
  EXPECT_EQ(NoiseTrailLine::BuildSmoothPath({{0, 0, 0}, {0.05f, 0, 0}, {0.1f, 0, 0}}, 0.5f).size(), 3u);
}
