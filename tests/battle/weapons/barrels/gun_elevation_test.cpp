/*
 * Raises and lowers the player's gun by keys and mouse in steps of 0.1 s, and checks its angle,
 * its limits and the point it aims at. The fixture adds the drive, an old published point and the
 * aim settings, then runs one frame before a test starts.
 */
#include "battle/weapons/barrels/gun_elevation.h"

#include "battle/vehicle/turret/turret.h"
#include "battle/weapons/weapon_test.h"
#include "platform/machine/testing.h"

using namespace game;
using test::BattleVehicle;

namespace {

struct GunElevationTest : WeaponTest<> {
  GunElevationTest() {
    own = world.Add({.IsOwn = true});
    Give<ElevationDrive>(own.Weapon, [](auto& drive) { drive.MaxSpeed = 30, drive.Acceleration = 60; });
    Give<PublishedAimPoint>(own.Weapon, [](auto&) {});  // the server still has the point of an earlier battle
    Give<AimSettings>(own.Weapon, [](auto& aim) { aim.Range = 100, aim.MaxUp = 20, aim.MaxDown = 5; });
    world.Frame();
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) world.Frame(0.1f);
  }
  TurretState& Turret() { return own.Weapon->GetComponentOf<TurretState>(); }
  GunElevationState& Gun() { return own.Weapon->GetComponentOf<GunElevationState>(); }
  Vector3 Published() { return own.Weapon->GetComponentOf<PublishedAimPoint>().Point; }

  BattleVehicle own;
};

}  // namespace

TEST_F(GunElevationTest, AcceleratesAndStopsAtItsLimits) {
  Press(KeyCode::R);
  Frames(1);
  EXPECT_EQ(Gun().Angle, 0) << "the first step only notes the direction";
  Frames(2);
  // Speed grows by 60 * 0.1 = 6 degrees/s in each step and is applied at once: 6 * 0.1 = 0.6, then
  // 12 * 0.1 = 1.2 degrees.
  EXPECT_NEAR(Gun().Angle, 0.6f + 1.2f, 0.001f);
  EXPECT_TRUE(Gun().Moving);
  Frames(20);
  EXPECT_EQ(Gun().Angle, 20);
  // The speed is kept at the limit although the gun stands still, so movement has to be read from
  // the flag. Only the change of direction below sets the speed to 0.
  EXPECT_EQ(Gun().Speed, 30);
  EXPECT_FALSE(Gun().Moving);
  EXPECT_NEAR(Gun().Direction.Y, std::sin(20 * Mathf::Deg2Rad), 0.001f);
  Release(KeyCode::R);
  Press(KeyCode::B);
  Frames(1);
  EXPECT_EQ(Gun().Angle, 20);
  EXPECT_EQ(Gun().Speed, 0);
  Frames(50);
  EXPECT_EQ(Gun().Angle, -5);
}

TEST_F(GunElevationTest, FollowsTheMouse) {
  world.Options().GetComponentOf<MouseAimSettingsComponent>().MouseAimActive = true;
  // With full speed and a matching last direction, one step allows 30 * 0.1 = 3 degrees, so the 2
  // degrees fit in without any acceleration.
  Gun().Speed = 30;
  Gun().LastDirection = 1;
  Turret().SecondaryAimInput = 2;
  Frames(1);
  EXPECT_FLOAT_EQ(Gun().Angle, 2);
  EXPECT_EQ(Turret().SecondaryAimInput, 0);
  // The angle must survive NaN, because a sum with it would stay NaN in all later frames.
  Turret().SecondaryAimInput = std::numeric_limits<float>::quiet_NaN();
  Frames(1);
  EXPECT_FLOAT_EQ(Gun().Angle, 2);
}

TEST_F(GunElevationTest, PublishesTheAimPointOnlyWhileTheGunMoves) {
  Block({0, 10, 50}, {40, 40, 1});
  Press(KeyCode::R);
  Frames(8);
  const Vector3 point = Published();
  // The block is 1 m thick around z = 50, so its near face is at 49.5.
  EXPECT_NEAR(point.Z, 49.5f, 0.01f);
  Release(KeyCode::R);
  Frames(2);
  const Vector3 last = Published();
  own.Body().SetPosition({5, 0, 0});
  Frames(2);
  EXPECT_NEAR(own.Weapon->GetComponentOf<AimPoint>().Point.X, 5, 0.1f);
  EXPECT_EQ(Published(), last) << "the vehicle moves, but not the gun";
  own.Weapon->RemoveComponentOf<GunElevationState>();
  EXPECT_FALSE(own.Weapon->HasComponentOf<PublishedAimPoint>());
}

TEST_F(GunElevationTest, AGunWithoutElevationAimsStraightAhead) {
  own.Weapon->RemoveComponentOf<ElevationDrive>();
  own.Weapon->RemoveComponentOf<GunElevationState>();
  // The state is added again after the drive is gone, so it is set up without one. The pass with
  // zero frames shows that the aim point is there at once.
  own.Weapon->AddComponentOf<GunElevationState>();
  for (int frames : {0, 2}) {
    Frames(frames);
    EXPECT_NEAR(own.Weapon->GetComponentOf<AimPoint>().Point.Z, 100, 1);
  }
}
