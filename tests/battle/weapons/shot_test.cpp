/*
 * Tests weapons whose rays hit at once, from the firing event to the push on the bodies. A
 * FireEvent announces the barrel's direction, and a FireFollowEvent traces the rays, which leads
 * to a ShotFinishedEvent, a HitListEvent and, for the vehicles hit, an ImpactEvent. The fixture
 * places an enemy straight ahead at a distance with a known falloff, so forces can be checked as
 * numbers. Tests swap settings components on the weapon to choose another way of aiming or another
 * rule for the force. The last test fights the same battle twice and compares the results bit by
 * bit.
 */
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/driving/track.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/weapons/hits/impact_flags.h"
#include "battle/weapons/weapon_test.h"
#include "platform/machine/testing.h"

using namespace game;
using test::BattleVehicle;

namespace {

struct ShotTest : WeaponTest<ShotFinishedEvent, HitListEvent, ImpactEvent, BarrelDirectionEvent> {
  /// The enemy's target part begins 6 m in front of the pivot of the player's barrel.
  ShotTest() {
    // The enemy's target part reaches 2.4 m from its centre, hence 8.4 for a distance of 6 m. With
    // the falloff below, 6 m is halfway between the radii of 2 and 10, so the factor is halfway
    // between 1 and 0.2, which is 0.6.
    own = world.Add({.IsOwn = true});
    enemy = world.Add({.Position = {0, 0, 8.4f}, .Side = 2});
    Give<BarrelShotSettings>(own.Weapon, [](auto& aim) { aim.Range = 100; });
    Give<RayFanSettings>(own.Weapon, [](auto& fan) { fan.Angle = 10, fan.Count = 2, fan.Rows = 1; });
    Give<ImpactStrength>(own.Weapon, [](auto& impact) { impact.Impulse = 1; });
    Give<FalloffSettings>(own.Weapon, [](auto& f) { f.InnerRadius = 2, f.OuterRadius = 10, f.MinPercent = 20; });
    world.Run(1);
  }
  // Both events are needed, in this order: the first only announces the direction, and the second
  // traces the rays and applies the hits.
  void Shoot() {
    Send<FireEvent>(own.Weapon);
    Send<FireFollowEvent>(own.Weapon);
  }
  BattleVehicle own, enemy;
};

}  // namespace

TEST_F(ShotTest, IgnoresTheShootersHullAndPushesTheEnemy) {
  const float before = enemy.Body().Velocity().Z;
  Shoot();
  ASSERT_EQ(Heard<ShotFinishedEvent>::Events.size(), 1u);
  const TargetingData& pass = *Heard<ShotFinishedEvent>::Events[0].Data;
  // The central ray, and two rays each above and below it.
  EXPECT_EQ(pass.Results.size(), 5u);
  EXPECT_EQ(pass.BestIndex, 0) << "the enemy's turret is as high as the barrel";
  EXPECT_EQ(pass.Best->TargetHits.front()->PierceIndex, 0);

  ASSERT_EQ(Heard<HitListEvent>::Events.size(), 1u);
  const std::vector<HitSnapshot>& hits = Heard<HitListEvent>::Events[0].Hits;
  ASSERT_EQ(hits.size(), 1u);
  EXPECT_EQ(hits[0].Entity.get(), enemy.Vehicle);
  EXPECT_NEAR(hits[0].Distance, 6, 0.05f);

  ASSERT_EQ(Heard<ImpactEvent>::Events.size(), 1u);
  EXPECT_NEAR(Heard<ImpactEvent>::Events[0].Factor(), 0.6f, 0.01f);
  // An impulse of 1 stands for 50,000 N, and the falloff at 6 m leaves 0.6 of it.
  EXPECT_NEAR(Heard<ImpactEvent>::Events[0].Force().Magnitude(), 30000, 300);
  world.FixedStep();
  // 30,000 N for 0.02 s on 2,000 kg give 0.3 m/s.
  EXPECT_NEAR(enemy.Body().Velocity().Z - before, 0.3f, 0.03f);
}

// The key stays down throughout. Shots fall at about 0 s and 1 s, so there is one after 0.9 s and
// there are two after 1.9 s. The enemy is kinematic so that the first hit cannot push it away from
// the second.
TEST_F(ShotTest, TheFireKeyFiresWheneverTheCooldownHasEnded) {
  Give<ShotCooldownSettings>(own.Weapon, [](auto& settings) { settings.Seconds = 1; });
  enemy.Body().IsKinematic = true;
  Press(KeyCode::Space);
  world.Run(0.9f);
  EXPECT_EQ(Heard<BarrelDirectionEvent>::Events.size(), 1u);
  world.Run(1);
  EXPECT_EQ(Heard<BarrelDirectionEvent>::Events.size(), 2u);
  EXPECT_EQ(Heard<HitListEvent>::Events.size(), 2u);
}

TEST_F(ShotTest, OnlySpinsAVehicleInTheAir) {
  auto& tracks = enemy.Vehicle->GetComponentOf<TracksComponent>();
  // Fires with the given number of ground contacts on the right track and none on the left, and
  // returns the force this adds. No physics step runs in between, so the contact counts stay as
  // set and the accumulated force is not used up. That is why the difference is taken.
  auto pushFrom = [&](int contacts) {
    tracks.Left.ContactCount = 0;
    tracks.Right.ContactCount = contacts;
    const Vector3 before = enemy.Body().AccumulatedForce();
    Shoot();
    return (enemy.Body().AccumulatedForce() - before).Z;
  };
  // A single contact on one track is enough to count as standing on the ground. Without contacts
  // the hit gives torque but no force, unless NoSpinOnly is set on the vehicle that was hit.
  EXPECT_GT(pushFrom(1), 29000);
  EXPECT_NEAR(pushFrom(0), 0, 1);
  EXPECT_GT(enemy.Body().AccumulatedTorque().Magnitude(), 1000);
  Give<ImpactFlags>(enemy.Vehicle, [](auto& flags) { flags.NoSpinOnly = true; });
  EXPECT_GT(pushFrom(0), 29000);
}

TEST_F(ShotTest, AnnouncesTheDirectionOfTheShot) {
  own.Turret()->GetTransform()->SetLocalEulerAngles({0, 90, 0});
  Send<FireEvent>(own.Weapon);
  ASSERT_EQ(Heard<BarrelDirectionEvent>::Events.size(), 1u);
  EXPECT_NEAR(Heard<BarrelDirectionEvent>::Events[0].Direction.X, 1, 0.01f);
  // Without the FireFollowEvent nothing has been traced yet.
  EXPECT_TRUE(Heard<HitListEvent>::Events.empty());
}

TEST_F(ShotTest, ShotsOfOtherClientsAreNotTraced) {
  Give<BarrelShotSettings>(enemy.Weapon, [](auto& aim) { aim.Range = 100; });
  Send<FireFollowEvent>(enemy.Weapon);
  EXPECT_TRUE(Heard<ShotFinishedEvent>::Events.empty());
}

TEST_F(ShotTest, TheForceOnSeveralTargetsDependsOnTheWeapon) {
  // Sends one hit list with the same vehicle three times and returns each force as a multiple of
  // 50,000 N. The hits lie at 1 m, inside the falloff's inner radius of 2 m, so distance takes
  // nothing off.
  auto forces = [&] {
    Heard<ImpactEvent>::Events.clear();
    HitSnapshot hit{.Entity = enemy.Vehicle->Share(), .Distance = 1, .Direction = Vector3::Forward};
    HitListEvent hits({hit, hit, hit}, {});
    hits.Factor = 0.5f;
    Send(own.Weapon, hits);
    std::vector<float> shares;
    for (const ImpactEvent& impact : Heard<ImpactEvent>::Events) shares.push_back(impact.Force().Z / 50000);
    return shares;
  };
  // The event's factor of 0.5 has no effect here, and neither does the position in the list. With
  // PierceAttenuation each further hit keeps 50 percent of the one before: 1, 0.5, 0.25. With
  // ImpactRange the force is 2, between the bounds of 1 and 5, and again equal for each hit.
  EXPECT_EQ(forces(), (std::vector{1.0f, 1.0f, 1.0f}));
  own.Weapon->RemoveComponentOf<FalloffSettings>();
  Give<PierceAttenuation>(own.Weapon, [](auto& pierce) { pierce.Percent = 50; });
  EXPECT_EQ(forces(), (std::vector{1.0f, 0.5f, 0.25f}));
  own.Weapon->RemoveComponentOf<PierceAttenuation>();
  EXPECT_EQ(forces(), (std::vector{1.0f, 1.0f, 1.0f}));
  Give<ImpactRange>(own.Weapon, [](auto& range) { range.Upper = 5, range.Lower = 1; });
  EXPECT_EQ(forces(), (std::vector{2.0f, 2.0f, 2.0f}));
}

// With a RecoilStrength on the weapon, traced hits wait for the ShotStrengthEvent, whose scale
// applies to both sides. The shooter gets 0.1 x 0.5 x 50,000 = 2,500 N backwards, and the enemy
// gets 0.6 x 0.5 x 50,000 = 15,000 N forwards.
TEST_F(ShotTest, ShotsPushTargetAndShooterByTheirStrength) {
  Give<RecoilStrength>(own.Weapon, [](auto& recoil) { recoil.Value = 0.1f; });
  Send<FireFollowEvent>(own.Weapon);
  EXPECT_TRUE(Heard<ImpactEvent>::Events.empty()) << "the strength of the push is known only with the charge";
  const Vector3 before = own.Body().AccumulatedForce(), enemyBefore = enemy.Body().AccumulatedForce();
  ShotStrengthEvent strength;
  strength.Scale = 0.5f;
  Send(own.Weapon, strength);
  EXPECT_NEAR((own.Body().AccumulatedForce() - before).Z, -2500, 10);
  EXPECT_NEAR((enemy.Body().AccumulatedForce() - enemyBefore).Z, 15000, 200);

  Heard<ImpactEvent>::Events.clear();
  // The turret now points away from the enemy, so this shot hits no vehicle. If the waiting hits
  // of the first shot were kept, the second strength event would push the enemy again.
  own.Turret()->GetTransform()->SetLocalEulerAngles({0, 180, 0});
  Send<FireFollowEvent>(own.Weapon);
  Send(own.Weapon, strength);
  EXPECT_TRUE(Heard<ImpactEvent>::Events.empty()) << "a miss must not push the previous target";
}

TEST_F(ShotTest, RecoilPushesPlayersAndBotsOnce) {
  Give<RecoilStrength>(own.Weapon, [](auto& recoil) { recoil.Value = 2; });
  Give<ShotCooldownSettings>(own.Weapon, [](auto& settings) { settings.Seconds = 0.5f; });
  // Runs for 0.1 s, which is shorter than the cooldown, so at most one shot can fall. The recoil
  // is read from the shooter's own speed, while the returned count tells how often the enemy was
  // pushed.
  const auto pushes = [&] {
    Heard<ImpactEvent>::Events.clear();
    const float before = own.Body().Velocity().Z;
    world.Run(0.1f);
    EXPECT_LT(own.Body().Velocity().Z, before - 0.1f);
    return Heard<ImpactEvent>::Events.size();
  };
  Press(KeyCode::Space);
  EXPECT_EQ(pushes(), 1u);
  Release(KeyCode::Space);
  // Lets the cooldown pass, so that the bot can fire at once. Replacing the DriveInputComponent
  // with a BotBrain then hands the vehicle over from the player to a bot.
  world.Run(1);
  own.Vehicle->RemoveComponentOf<DriveInputComponent>();
  own.Vehicle->AddComponentOf<BotBrain>();
  Give<BotCombat>(own.Vehicle, [](auto& combat) { combat.Fire = true; });
  EXPECT_EQ(pushes(), 1u);
}

TEST_F(ShotTest, GunsWithElevationShootFromTheMuzzle) {
  own.Weapon->RemoveComponentOf<BarrelShotSettings>();
  Give<AimSettings>(own.Weapon, [](auto& aim) { aim.Range = 100, aim.MaxUp = 8, aim.MaxDown = 12; });
  Shoot();
  ASSERT_EQ(Heard<ShotFinishedEvent>::Events.size(), 1u);
  const TargetingData& pass = *Heard<ShotFinishedEvent>::Events[0].Data;
  // The larger of the two angles, 8 up and 12 down.
  EXPECT_EQ(pass.Extent, 12);
  EXPECT_EQ(pass.Origin, own.Weapon->GetComponentOf<MuzzlePoints>().Current()->Position());
  ASSERT_EQ(Heard<HitListEvent>::Events.size(), 1u);
  EXPECT_EQ(Heard<HitListEvent>::Events[0].Hits.at(0).Entity.get(), enemy.Vehicle);
}

/// This happens when two vehicles touch.
TEST_F(ShotTest, AMuzzleInsideTheEnemyHitsTheEnemy) {
  own.Weapon->RemoveComponentOf<BarrelShotSettings>();
  Give<AimSettings>(own.Weapon, [](auto& aim) { aim.Range = 100; });
  const Vector3 muzzle = own.Weapon->GetComponentOf<MuzzlePoints>().Current()->Position();
  // The enemy's target part begins 0.3 m behind the muzzle.
  enemy.Body().GetTransform()->SetPosition({0, 0, muzzle.Z + 2.1f});
  // A ray from the muzzle begins inside the target part, so it has no front face ahead of it to
  // meet. The enemy must be hit all the same, and only once.
  Shoot();
  ASSERT_EQ(Heard<HitListEvent>::Events.size(), 1u);
  ASSERT_EQ(Heard<HitListEvent>::Events[0].Hits.size(), 1u);
  EXPECT_EQ(Heard<HitListEvent>::Events[0].Hits[0].Entity.get(), enemy.Vehicle);
}

TEST_F(ShotTest, ReleasedShotsGoToTheirPoint) {
  own.Weapon->RemoveComponentOf<BarrelShotSettings>();
  Give<DirectedShotSettings>(own.Weapon, [](auto& aim) { aim.Range = 100; });
  // The point lies to the right while the turret faces the enemy ahead, so a shot along the barrel
  // would miss the block. The near face of the block is at 20 - 0.5 = 19.5.
  Give<ReleasePoint>(own.Weapon, [](auto& release) { release.Position = {20, 1, 0}; });
  Block({20, 2, 0}, {1, 4, 4});
  Send<FireFollowEvent>(own.Weapon);
  ASSERT_EQ(Heard<HitListEvent>::Events.size(), 1u);
  EXPECT_NEAR(Heard<HitListEvent>::Events[0].Surface->Point.X, 19.5f, 0.01f);
}

// The vehicle must stay drivable, whatever the server or another player sends.
TEST_F(ShotTest, InvalidNumbersFromOtherPlayersDoNoHarm) {
  const float nan = std::numeric_limits<float>::quiet_NaN();
  HitListEvent hit({{.Entity = own.Vehicle->Share(), .Owner = own.Vehicle->Share()}}, {});
  hit.Hits[0].Direction = {nan, 0, 1};
  hit.Hits[0].Point = {0, nan, 0};
  hit.Hits[0].Distance = nan;
  Send(own.Weapon, hit);
  own.Weapon->GetComponentOf<BarrelShotSettings>().Range = nan;
  own.Weapon->GetComponentOf<RayFanSettings>().Count = 2000000000;
  // The invalid range and the huge ray count take effect only now, when the shot reads them. The
  // central ray is still cast, so there is exactly one result.
  Shoot();
  EXPECT_EQ(Heard<ShotFinishedEvent>::Events[0].Data->Results.size(), 1u) << "a fan without end is none";
  world.Run(0.5f);
  // This also fails if the position is no longer a number, because a comparison with NaN is false.
  EXPECT_LT(own.Position().Magnitude(), 1);
}

// Impacts, scattered rays and projectiles must all be calculated from the same numbers.
TEST(ShotRepeatTest, EqualBattlesGiveExactlyEqualResults) {
  // Seeds the random numbers anew for each battle, so both runs draw the same sequence. Only the
  // first vehicle shoots, and each round stores six numbers for each of the four vehicles.
  auto fight = [] {
    test::BattleWorld world;
    Random::SetSeed(7);
    world.LevelGround();
    std::vector<BattleVehicle> tanks;
    for (int i = 0; i < 4; ++i) {
      tanks.push_back(
          world.Add({.Position = {i * 1.0f, 0, i * 9.0f}, .Heading = i * 7.0f, .IsOwn = i == 0, .Side = i}));
      Give<BarrelShotSettings>(tanks[i].Weapon, [](auto& aim) { aim.Range = 100; });
      Give<TwoSidedFanSettings>(tanks[i].Weapon, [](auto& fan) {
        fan.FirstAngle = 6, fan.SecondAngle = 9, fan.FirstCount = 6, fan.SecondCount = 9;
      });
      Give<ImpactStrength>(tanks[i].Weapon, [](auto& impact) { impact.Impulse = 2; });
    }
    std::vector<float> numbers;
    for (int shot = 0; shot < 5; ++shot) {
      FireFollowEvent fire;
      world.Engine().ScheduleEvent(fire, *tanks[0].Weapon);
      world.Run(0.3f);
      for (const BattleVehicle& tank : tanks) {
        const Vector3 place = tank.Position(), speed = tank.Body().Velocity();
        numbers.insert(numbers.end(), {place.X, place.Y, place.Z, speed.X, speed.Y, speed.Z});
      }
    }
    return numbers;
  };
  const std::vector<float> first = fight(), second = fight();
  ASSERT_EQ(first.size(), second.size());
  EXPECT_EQ(std::memcmp(first.data(), second.data(), first.size() * sizeof(float)), 0);
  // The last round fills the final 24 numbers, six per vehicle. The sixteenth from the end is the
  // ninth of these, the Z position of the second vehicle, which started at 9.
  EXPECT_GT(first[first.size() - 16], 9.1f) << "the first enemy was pushed";
}
