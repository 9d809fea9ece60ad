/*
 * Checks that a distance check says no while it is disabled, and that the range itself is
 * excluded: with the target 10 units away, 10 fails and 10.1 passes.
 */
#include "battle/camera/distance_check.h"

#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"

using namespace game;

TEST(DistanceCheck, AnObjectExactlyAtTheRangeIsTooFarAway) {
  Runtime runtime;
  auto check = GameObject::Create("Vehicle")->AddComponent<DistanceCheck>();
  EXPECT_FALSE(check->IsWithin(5));  // not enabled yet
  check->Enabled = true;
  EXPECT_TRUE(check->IsWithin(5));
  EXPECT_FALSE(check->IsWithin(0));
  check->Target = GameObject::Create("Viewer")->GetTransform();
  check->Target->SetPosition({10, 0, 0});
  EXPECT_FALSE(check->IsWithin(10));
  EXPECT_TRUE(check->IsWithin(10.1f));
}
