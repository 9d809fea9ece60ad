/*
 * Fires one shot and checks the force and torque on the body.
 */
#include "battle/weapons/barrels/recoil.h"

#include <gtest/gtest.h>

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/trigger_test.h"

using namespace game;

namespace {

using RecoilTest = FireInputTest;

}  // namespace

TEST_F(RecoilTest, AShotPushesTheVehicleBack) {
  own.Weapon->AddComponentOf<RecoilComponent>([](auto& recoil) { recoil.Impulse = 2; });
  own.Turret()->GetTransform()->SetLocalEulerAngles({0, 90, 0});
  BarrelDirectionEvent shot;
  own.Weapon->ScheduleEvent(shot);
  // The turret points along +X, so the push goes along -X. Applied above the centre, it also turns
  // the body about Z.
  EXPECT_LT(Vector3::Distance(own.Body().AccumulatedForce(), {-100000, 0, 0}), 1000);
  EXPECT_GT(std::fabs(own.Body().AccumulatedTorque().Z), 50000) << "it acts at the muzzle, above the middle";
}
