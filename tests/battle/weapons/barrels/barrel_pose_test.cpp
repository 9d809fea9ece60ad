/*
 * Checks which muzzle is current after advances and after indices from outside, then the points
 * and directions that a barrel pose derives from that muzzle and the gun's transform. Two muzzles
 * are added to the one the weapon already has, so indices wrap at three.
 */
#include "battle/weapons/barrels/barrel_pose.h"

#include <gtest/gtest.h>

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/weapon_test.h"
#include "model/vehicle/model_objects.h"

using namespace game;

namespace {

using BarrelPoseTest = WeaponTest<MuzzleIndexEvent>;

}  // namespace

TEST_F(BarrelPoseTest, BarrelsFireInTurn) {
  test::BattleVehicle tank = world.Add({});
  auto& muzzles = tank.Weapon->GetComponentOf<MuzzlePoints>();
  for (float x : {-0.5f, 0.7f}) {
    Ref<GameObject> muzzle = tank.Turret()->Child("Muzzle");
    muzzle->GetTransform()->SetLocalPosition({x, 0.1f, 2});
    muzzles.Points.push_back(muzzle->GetTransform());
  }
  Send<MuzzleAdvanceEvent>(tank.Weapon);
  Send<MuzzleAdvanceEvent>(tank.Weapon);
  Send<MuzzleAdvanceEvent>(tank.Weapon);
  std::vector<int> indices;
  for (const MuzzleIndexEvent& event : Heard<MuzzleIndexEvent>::Events) indices.push_back(event.Index);
  EXPECT_EQ(indices, (std::vector{1, 2, 0}));

  // Indices wrap by a modulo that is never negative: 7 becomes 1 and -1 becomes 2. The smallest
  // int also becomes 1, and it has no positive counterpart, so negating it first would overflow.
  for (auto [sent, index] : {std::pair{7, 1}, {-1, 2}, {std::numeric_limits<int>::min(), 1}}) {
    MuzzleIndexEvent event;
    event.Index = sent;
    Send(tank.Weapon, event);
    EXPECT_EQ(muzzles.CurrentIndex, index) << sent;
  }

  Transform& barrel = *tank.Turret()->GetTransform();
  barrel.SetPose({10, 0, 0}, Quaternion::Euler(0, 90, 0));
  const BarrelPose pose(muzzles, tank.Weapon->GetComponentOf<SceneObjectComponent>());
  // The current muzzle is the first added one, at (-0.5, 0.1, 2). A yaw of 90 degrees turns
  // forward into +X and left into +Z, which gives (10 + 2, 0.1, 0.5). The axis point leaves out
  // the 2 m along the barrel.
  EXPECT_EQ(pose.MuzzlePosition(), Vector3(12, 0.1f, 0.5f));
  EXPECT_EQ(pose.AxisPoint(), Vector3(10, 0.1f, 0.5f));
  EXPECT_EQ(pose.PointAlongBarrel(0.5f), Vector3(11, 0.1f, 0.5f));
  EXPECT_EQ(pose.Left(), Vector3(0, 0, 1));
  const IndexedTransformList list{muzzles};
  EXPECT_EQ(list.CurrentPosition(), pose.MuzzlePosition());
  EXPECT_EQ(list.CurrentLocalOffset(), pose.AxisPoint());
  EXPECT_EQ(list.Centre(), pose.MuzzleCentre());

  // The pose was built before this, yet it fails afterwards, so it reads the list at each call.
  muzzles.Points.clear();
  EXPECT_THROW(Send<MuzzleAdvanceEvent>(tank.Weapon), DivideByZeroError);
  EXPECT_THROW(pose.MuzzlePosition(), IndexError);
  EXPECT_THROW(pose.MuzzleCentre(), NullReferenceError);
}
