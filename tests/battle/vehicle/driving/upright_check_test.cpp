/*
 * Holds the player's vehicle on its side and upright again, and checks that the tilt marker comes
 * and goes.
 */
#include "battle/vehicle/driving/upright_check.h"

#include <gtest/gtest.h>

#include "battle/weapons/targeting/target_test.h"

using namespace game;

namespace {

using UprightCheckTest = TargetSelectionTest;

}  // namespace

TEST_F(UprightCheckTest, DetectsThatThePlayersVehicleIsTilted) {
  world.Run(1.1f);
  EXPECT_TRUE(own.Vehicle->GetComponentOf<UprightState>().Upright);
  // A kinematic body keeps the 100 degree roll, because gravity and contacts cannot move it during
  // the wait.
  own.Body().IsKinematic = true;
  own.Body().SetRotation(Quaternion::Euler(0, 0, 100));
  world.Run(1.1f);
  EXPECT_TRUE(own.Vehicle->HasComponentOf<TiltedSince>());
  own.Body().SetRotation(Quaternion::Identity);
  world.Run(1.1f);
  EXPECT_FALSE(own.Vehicle->HasComponentOf<TiltedSince>());
}
