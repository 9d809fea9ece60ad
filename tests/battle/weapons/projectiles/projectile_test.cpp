/*
 * Fires projectiles in a simulated battle and checks where they start, how they move and what they
 * report when they end. The fixture sets up the player's vehicle, and Shoot sends a
 * BarrelDirectionEvent to its weapon and finds the flying projectile among the members of the
 * vehicle group. Advancing the world moves the projectile, and the tests then read the recorded
 * lists in Heard, which grow until a test clears them. A projectile that has ended is gone from
 * the FlyingNode selection. The last test uses a world of its own, to see on which entity the hit
 * list arrives.
 */
#include "battle/weapons/projectiles/projectile.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/weapon_test.h"
#include "model/battle/battle.h"
#include "model/groups.h"

using namespace game;
using test::BattleVehicle;

namespace {

struct ProjectileTest : WeaponTest<ProjectileSurfaceEvent, ProjectileTargetEvent, ProjectileBounceEvent,
                                   ProjectileHitListEvent, ImpactEvent, SplashResultEvent> {
  ProjectileTest() {
    own = world.Add({.IsOwn = true});
    Give<ProjectileSettings>(own.Weapon, [](auto& settings) { settings.StandOff = 0.3f, settings.Speed = 100; });
    Give<ProjectileWeaponValue>(own.Weapon, [](auto& value) { value.Value = 42; });
    // 1.6 m above the ground, as high as the hulls.
    own.Turret()->GetTransform()->Find("Muzzle")->SetLocalPosition({0, 0, 3});
  }
  // Returns the first group member that has a ProjectileState, so an earlier projectile must have
  // ended before the result can be taken for the new one. It throws when none is found, which is
  // how tests check that a shot left nothing in the air.
  IEntity& Shoot(const Vector3& direction = Vector3::Forward) {
    BarrelDirectionEvent shot;
    shot.Direction = direction;
    Send(own.Weapon, shot);
    for (IEntity& member : own.Vehicle->GetComponentOf<VehicleGroupComponent>().Members) {
      if (member.HasComponentOf<ProjectileState>()) return member;
    }
    throw Error("no projectile flies");
  }
  BattleVehicle own;
};

struct FlyingNode : Node {
  Has<ProjectileState> State;
};

}  // namespace

// Launch adds the way the shooter covers in one smoothed frame, but only along the shot: 10 m/s
// forwards for 0.02 s is 0.2 m, so 0.3 m becomes 0.5 m. The same speed sideways adds nothing.
// MoveTo works the other way round and stops StandOff short of the point, at 10 - 0.3 = 9.7.
TEST_F(ProjectileTest, StartsFartherAheadOfAMovingShooter) {
  Clocks().SmoothDelta = 0.02;
  Rigidbody& body = own.Body();
  ProjectileState state;
  for (auto [velocity, ahead] : {std::pair{Vector3(0, 0, 0), 0.3f}, {{0, 0, 10}, 0.5f}, {{10, 0, 0}, 0.3f}}) {
    body.SetVelocity(velocity);
    Projectile::Launch(state, {0, 2, 3}, Vector3::Forward, 0.3f, body);
    EXPECT_EQ(state.Position, Vector3(0, 2, 3 + ahead));
  }
  state.StandOff = 0.3f;
  state.Position = {};
  Projectile::MoveTo(state, {0, 0, 10});
  EXPECT_EQ(state.Position, Vector3(0, 0, 9.7f));
}

TEST_F(ProjectileTest, FliesUntilItHitsAnEnemy) {
  BattleVehicle enemy = world.Add({.Position = {0, 0, 50}, .Side = 2});
  enemy.Body().SetPosition(enemy.Position() + Vector3(0, 0.3f, 0));
  // A kinematic body stays at the height it was just raised to, instead of falling while the
  // projectile is under way.
  enemy.Body().IsKinematic = true;
  IEntity& projectile = Shoot();
  // At 100 m/s the projectile has covered about 20 m by now, and would have covered 60 m at the
  // end of the second run, well past the enemy.
  world.Run(0.2f);
  EXPECT_TRUE(projectile.IsAlive());
  EXPECT_GT(projectile.GetComponentOf<ProjectileState>().Position.Z, 15);
  world.Run(0.4f);
  EXPECT_TRUE(IEngine::Select<FlyingNode>().empty());
  ASSERT_EQ(Heard<ProjectileTargetEvent>::Events.size(), 1u);
  EXPECT_EQ(Heard<ProjectileTargetEvent>::Events[0].Target.get(), enemy.Vehicle);
  // The front of the target part is 2.4 m before the enemy's centre, at 47.6, and the projectile
  // stops its StandOff of 0.3 m before that.
  EXPECT_NEAR(Heard<ProjectileTargetEvent>::Events[0].Point.Z, 47.6f - 0.3f, 0.1f);
  ASSERT_EQ(Heard<ProjectileHitListEvent>::Events.size(), 1u);
  EXPECT_EQ(Heard<ProjectileHitListEvent>::Events[0].WeaponValue, 42);
  EXPECT_NEAR(Heard<ProjectileHitListEvent>::Events[0].Hits.at(0).Distance, 44.4f, 0.3f);
}

TEST_F(ProjectileTest, EndsAtSurfacesAndAtItsRange) {
  Block({0, 2, 30}, {10, 4, 1});
  Shoot();
  world.Run(0.5f);
  ASSERT_EQ(Heard<ProjectileSurfaceEvent>::Events.size(), 1u);
  // The block is 1 m deep, so its near face is at 29.5, and the StandOff takes off another 0.3 m.
  EXPECT_NEAR(Heard<ProjectileSurfaceEvent>::Events[0].Point.Z, 29.2f, 0.01f);
  // The range is shortened on the flying projectile. After 0.35 s it has flown 35 m of 40, and
  // after 0.5 s it must be gone. Running out of range sends no surface event, so the count stays
  // at one.
  Shoot(Vector3::Up).GetComponentOf<ProjectileRange>().Value = 40;
  world.Run(0.35f);
  EXPECT_FALSE(IEngine::Select<FlyingNode>().empty());
  world.Run(0.15f);
  EXPECT_TRUE(IEngine::Select<FlyingNode>().empty());
  EXPECT_EQ(Heard<ProjectileSurfaceEvent>::Events.size(), 1u);
}

TEST_F(ProjectileTest, ProjectilesAreRemovedWithTheBattle) {
  IEntity& battle = world.Engine().CreateEntity("Battle");
  battle.AddComponentOf<BattleComponent>();
  Shoot(Vector3::Up);
  world.Run(0.1f);
  EXPECT_FALSE(IEngine::Select<FlyingNode>().empty());
  world.Engine().DeleteEntity(battle);
  EXPECT_TRUE(IEngine::Select<FlyingNode>().empty());
}

TEST_F(ProjectileTest, AWallAtTheMuzzleStopsItImmediately) {
  // The wall stands at z = 2, between the barrel's pivot and the muzzle at z = 3. The projectile
  // ends while the shot is being handled, so Shoot finds none and throws, yet the surface event
  // must still have been sent.
  Block({0, 2, 2}, {1, 4, 0.1f});
  EXPECT_THROW(Shoot(), Error);
  EXPECT_EQ(Heard<ProjectileSurfaceEvent>::Events.size(), 1u);
}

TEST_F(ProjectileTest, RicochetsBounceOffTheGround) {
  // Kind 11 makes the weapon's projectiles bounce off surfaces. The kind must be set before the
  // shot.
  own.Weapon->GetComponentOf<WeaponKindComponent>().Kind = 11;
  IEntity& projectile = Shoot(Vector3(0, -1, 1).Normalized());
  world.Run(0.2f);
  ASSERT_EQ(Heard<ProjectileBounceEvent>::Events.size(), 1u);
  EXPECT_NEAR(Heard<ProjectileBounceEvent>::Events[0].Point.Y, 0, 0.01f);
  ASSERT_TRUE(projectile.IsAlive());
  EXPECT_EQ(projectile.GetComponentOf<ProjectileState>().Direction, Vector3(0, 1, 1).Normalized());
  world.Run(3.5f);
  EXPECT_TRUE(IEngine::Select<FlyingNode>().empty()) << "300 m are over";
}

// The near faces of the walls are 19 m apart, while a frame of 0.25 s is worth 25 m of flight. The
// projectile must therefore use up the rest of its step after a bounce. If it lost that rest,
// Travelled would fall short of 1.25 s at 100 m/s, which is 125 m.
TEST_F(ProjectileTest, RicochetsKeepTheirSpeedAfterALongFrame) {
  Block({0, 2, 12}, {10, 4, 1});
  Block({0, 2, -8}, {10, 4, 1});
  own.Weapon->GetComponentOf<WeaponKindComponent>().Kind = 11;
  IEntity& projectile = Shoot();
  world.Frame(0.25f);
  world.Run(1);
  ASSERT_TRUE(projectile.IsAlive());
  EXPECT_NEAR(projectile.GetComponentOf<ProjectileState>().Travelled, 125, 5) << "at 100 m/s";
}

TEST_F(ProjectileTest, PushesItsTargetWhenItArrives) {
  BattleVehicle enemy = world.Add({.Position = {0, 0, 50}, .Side = 2}),
                bystander = world.Add({.Position = {6, 0, 50}, .Side = 2});
  Give<BarrelShotSettings>(own.Weapon, [](auto& aim) { aim.Range = 100; });
  Give<RecoilStrength>(own.Weapon, [](auto& recoil) { recoil.Value = 0.1f; });
  Give<ImpactStrength>(own.Weapon, [](auto& impact) { impact.Impulse = 1; });
  Give<FalloffSettings>(own.Weapon, [](auto& fall) { fall.InnerRadius = 60, fall.OuterRadius = 100; });
  Give<AreaRadius>(own.Weapon, [](auto& area) { area.Radius = 15, area.TargetHeight = 1; });
  Give<SplashSettings>(own.Weapon, [](auto& splash) { splash.MaxRadius = 10, splash.MinPercent = 50; });
  own.Turret()->GetTransform()->Find("Muzzle")->SetLocalPosition({0, -0.3f, 3});
  FireWeapon(*own.Weapon);
  world.Run(0.3f);
  // The shell is only about 30 m on its way, so a push now would come from the moment of firing
  // instead of the arrival. Recoil does not show up in this list.
  EXPECT_TRUE(Heard<ImpactEvent>::Events.empty());
  EXPECT_TRUE(Heard<SplashResultEvent>::Events.empty());
  world.Run(0.3f);
  EXPECT_EQ(Heard<ImpactEvent>::Events.size(), 2u) << "one by the shell, one by its blast";
  ASSERT_EQ(Heard<SplashResultEvent>::Events.size(), 1u);
  const SplashResultEvent& blast = Heard<SplashResultEvent>::Events[0];
  EXPECT_EQ(blast.HitList.at(0).Entity.get(), enemy.Vehicle);
  ASSERT_EQ(blast.SplashHits.size(), 1u);
  EXPECT_EQ(blast.SplashHits[0].Entity.get(), bystander.Vehicle);

  Heard<SplashResultEvent>::Events.clear();
  Block({0, 2, 30}, {10, 4, 1});
  FireWeapon(*own.Weapon);
  world.Run(0.5f);
  EXPECT_EQ(Heard<SplashResultEvent>::Events.size(), 1u) << "on a wall as well";
  // Without the DriveInputComponent the vehicle no longer counts as the one played here. Shoot
  // still finds a projectile, so it flies as before, but its blast is not reported and the count
  // stays at one.
  own.Vehicle->RemoveComponentOf<DriveInputComponent>();
  Shoot();
  world.Run(0.5f);
  EXPECT_EQ(Heard<SplashResultEvent>::Events.size(), 1u) << "only the game of the shooter reports hits";
}

TEST_F(ProjectileTest, AnInvalidDirectionFiresNoProjectile) {
  // The three cases are a component that is not a number, a vector far too long for a direction,
  // and one of zero length.
  for (Vector3 direction : {Vector3(0, std::numeric_limits<float>::quiet_NaN(), 1), {0, 0, 1e9f}, {}}) {
    EXPECT_THROW(Shoot(direction), Error) << direction.ToText();
  }
}

namespace {
// Stands in for a receiver of hit lists and records the entity on which each one arrives. The node
// asks for a WeaponKindComponent, so an event on an entity without it is not recorded. The list is
// static and outlives the system, which is why the constructor empties it.
struct WeaponReportSystem : EntityLookup {
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Kind;
  };
  WeaponReportSystem() {
    Reporters.clear();
    On<&WeaponReportSystem::Keep>();
  }
  void Keep(ProjectileHitListEvent&, WeaponNode& weapon) { Reporters.push_back(weapon.Entity); }
  static inline std::vector<IEntity*> Reporters;
};
}  // namespace

// The server does not know projectiles. It only receives events on its own entities.
TEST(ProjectileReport, HitsAreSentOnTheWeaponsEntity) {
  test::BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<WeaponReportSystem>(); });
  world.LevelGround();
  BattleVehicle own = world.Add({.IsOwn = true});
  world.Add({.Position = {0, 0, 20}, .Side = 2});
  Give<ProjectileSettings>(own.Weapon, [](auto& settings) { settings.Speed = 100; });
  BarrelDirectionEvent shot;
  // The muzzle keeps its usual height here, so the shot slopes down by 5 cm per metre to meet the
  // enemy's hull.
  shot.Direction = Vector3(0, -0.05f, 1).Normalized();
  world.Engine().ScheduleEvent(shot, *own.Weapon);
  world.Run(0.5f);
  EXPECT_EQ(WeaponReportSystem::Reporters, std::vector{own.Weapon});
}
