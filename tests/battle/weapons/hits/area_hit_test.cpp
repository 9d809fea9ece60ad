/*
 * Checks whom an explosion reaches and how hard it pushes. Two enemies stand in a row ahead of the
 * player's vehicle, at 20 m and 28 m, and the player's weapon is armed for area hits. Explosions
 * come from a given point, from a shot of the turret, or from a module with a delay; objects and
 * modules without a radius just report targets, and a jump module pushes its own vehicle. The
 * tests read the events kept in Heard, which add up until a helper clears them.
 */
#include "battle/weapons/hits/area_hit.h"

#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/weapons/hits/synthetic_hit.h"
#include "battle/weapons/hits/vehicle_blast.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/weapon_test.h"
#include "battle/world/objects/ground_point.h"
#include "battle/world/trigger_contacts.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/slot_state.h"

using namespace game;
using test::BattleVehicle;

namespace {

struct AreaHitTest : WeaponTest<SplashResultEvent, ImpactEvent, NoDirectHitNotice, DirectHitNotice,
                                VehicleExplodedEvent, ProjectileHitListEvent, BlastNotice> {
  AreaHitTest() {
    own = world.Add({.IsOwn = true});
    near = world.Add({.Position = {0, 0, 20}, .Side = 2});
    far = world.Add({.Position = {0, 0, 28}, .Side = 2});
    Arm(*own.Weapon);
  }
  // Targets are found within 15 m, but the force ends at 10 m, so a target between the two is
  // listed and gets no push.
  static void Arm(IEntity& source) {
    Give<AreaRadius>(&source, [](auto& area) { area.Radius = 15, area.TargetHeight = 1; });
    Give<ImpactStrength>(&source, [](auto& impact) { impact.Impulse = 1; });
    Give<SplashSettings>(&source, [](auto& splash) { splash.MaxRadius = 10, splash.MinPercent = 50; });
  }
  // Clears the old events first and reads the result right after the call. A result has to be sent
  // even when nothing is hit, since at(0) throws on an empty list.
  std::vector<const IEntity*> Hit(const Vector3& place) {
    Heard<SplashResultEvent>::Events.clear();
    Heard<ImpactEvent>::Events.clear();
    SyntheticHitDispatch::HitAtPoint(*own.Weapon, *own.Vehicle, place);
    std::vector<const IEntity*> hits;
    for (const HitSnapshot& hit : Heard<SplashResultEvent>::Events.at(0).SplashHits) hits.push_back(hit.Entity.get());
    return hits;
  }
  using Hits = std::vector<const IEntity*>;

  BattleVehicle own, near, far;
};

}  // namespace

TEST_F(AreaHitTest, PushesAllTargetsThatAreNotBehindAnObstacle) {
  // The owner is 15 m from this point as well, but may not appear in the list.
  EXPECT_EQ(Hit({0, 0, 15}), (Hits{near.Vehicle, far.Vehicle}))
      << "a vehicle that was already hit does not cover the next one";
  EXPECT_EQ(Heard<NoDirectHitNotice>::Events.size(), 1u);
  EXPECT_TRUE(Heard<VehicleExplodedEvent>::Events.empty()) << "the owner's vehicle does not explode";
  auto& impacts = Heard<ImpactEvent>::Events;
  ASSERT_EQ(impacts.size(), 2u);
  // The force falls from 100 percent at the centre to 50 percent at 10 m, so half of the way
  // leaves 75 percent.
  EXPECT_NEAR(impacts[0].Factor(), 0.75f, 0.01f) << "5 m of 10";
  EXPECT_NEAR(impacts[0].Force().Magnitude(), 37500, 500);
  // The far vehicle is 13 m away: inside the 15 m of the search, outside the 10 m of the force.
  EXPECT_EQ(impacts[1].Factor(), 0) << "beyond the radius of its force";

  EXPECT_EQ(Hit({0, 1, 35}), (Hits{far.Vehicle})) << "the far vehicle is checked last, so it covers the near one";
  // The wall stands at z = 17, between the explosion and both vehicles.
  Ref<GameObject> wall = Block({0, 5, 17}, {30, 10, 0.1f});
  EXPECT_EQ(Hit({0, 0, 15}), Hits{});
  // Removed at once, so that it cannot be the reason for the empty list below.
  Object::DestroyImmediate(wall);
  // A point that is not a number has to give an empty result, not an error.
  EXPECT_EQ(Hit({0, 0, std::numeric_limits<float>::quiet_NaN()}), Hits{});
  // A vehicle that was hit is moved off its layer so that it does not cover the next one; a layer
  // that was not restored would hide it from later hits.
  EXPECT_EQ(near.Vehicle->GetComponentOf<BodyCollidersComponent>().NamedPartObjects.at(0)->Layer, 18)
      << "what was hidden for a moment is back";
}

TEST_F(AreaHitTest, AShotExplodesAtItsTarget) {
  Give<BarrelShotSettings>(own.Weapon, [](auto& aim) { aim.Range = 100; });
  own.Turret()->GetTransform()->Find("Muzzle")->SetLocalPosition({0, -0.3f, 3});  // 1.3 m above the ground
  Send<FireFollowEvent>(own.Weapon);
  ASSERT_EQ(Heard<SplashResultEvent>::Events.size(), 1u);
  const SplashResultEvent& result = Heard<SplashResultEvent>::Events[0];
  // The direct hit is in a list of its own, so the near vehicle must not appear among the splash
  // hits again.
  EXPECT_EQ(result.HitList.at(0).Entity.get(), near.Vehicle);
  EXPECT_EQ(Heard<DirectHitNotice>::Events.size(), 1u);
  ASSERT_EQ(result.SplashHits.size(), 1u) << "the direct hit counts once, and the shooter is too far away";
  EXPECT_EQ(result.SplashHits[0].Entity.get(), far.Vehicle);

  // The target is much farther away than the outer radius of 5 m, so the minimum of 10 percent
  // applies and the push drops to a tenth.
  Give<RangeFalloff>(own.Weapon,
                     [](auto& range) { range.InnerRadius = 1, range.OuterRadius = 5, range.MinPercent = 10; });
  const auto weakestPush = [] {  // the weaker push of the direct hit and the explosion
    float weakest = std::numeric_limits<float>::max();
    // Taking the events out of the list also empties it, so the second call measures the second
    // shot alone.
    for (const ImpactEvent& impact : std::exchange(Heard<ImpactEvent>::Events, {})) {
      weakest = std::min(weakest, impact.Force().Magnitude());
    }
    return weakest;
  };
  const float full = weakestPush();
  Send<FireFollowEvent>(own.Weapon);
  EXPECT_NEAR(weakestPush(), full / 10, full / 1000);
}

TEST_F(AreaHitTest, ABlastModuleExplodesAfterItsDelayAndSparesItsOwnSide) {
  // An ally at 6 m, as near as the enemy on the other side. The two vehicles of the fixture are
  // out of reach.
  world.Add({.Position = {6, 0, 0}});
  BattleVehicle enemy = world.Add({.Position = {-6, 0, 0}, .Side = 2});
  IEntity& slot = world.Engine().CreateEntity("Slot");
  slot.JoinGroup<VehicleGroupComponent>(*own.Vehicle);
  auto& blast = Give<BlastSettings>(&slot, [](auto& settings) { settings.Range = 10, settings.DelayMs = 1500; });
  Arm(slot);
  auto use = [&] {
    Heard<SplashResultEvent>::Events.clear();
    Send<SlotUseRequest>(&slot);
    Send<SlotUseRequest>(&slot);  // ignored, because the server has not answered yet
    // With a delay of 1.5 s, nothing may happen after 1.4 s, and the explosion has to be there
    // after 1.6 s.
    world.Run(1.4f);
    EXPECT_TRUE(Heard<SplashResultEvent>::Events.empty());
    world.Run(0.2f);
    EXPECT_EQ(Heard<SplashResultEvent>::Events.size(), 1u);
    // Stands in for the server's answer, without which the slot would ignore the next use.
    Send<SlotChangedEvent>(&slot);
    return Heard<SplashResultEvent>::Events.at(0).SplashHits;
  };
  const auto hits = use();
  ASSERT_EQ(hits.size(), 1u);
  EXPECT_EQ(hits[0].Entity.get(), enemy.Vehicle);
  blast.HitsOwnSide = true;
  // The ally is added to the enemy; the owner's vehicle is still not among the hits.
  EXPECT_EQ(use().size(), 2u);

  slot.RemoveComponentOf<AreaRadius>();  // without a radius, the module only reports which targets are near
  Send<SlotUseRequest>(&slot);
  world.Run(1.6f);
  ASSERT_EQ(Heard<ProjectileHitListEvent>::Events.size(), 1u);
  EXPECT_EQ(Heard<ProjectileHitListEvent>::Events[0].Hits.size(), 2u);
}

TEST_F(AreaHitTest, AnObjectReportsTargetsNearItsOwnerWhenAnEnemyTouchesIt) {
  IEntity& object = world.Engine().CreateEntity("Object");
  object.JoinGroup<VehicleGroupComponent>(*own.Vehicle);
  object.JoinGroup<TeamGroupComponent>(*own.Vehicle);
  Give<ObjectPositionComponent>(&object, [](auto&) {});
  object.AddComponent(std::make_shared<SpawnedRootComponent>(GameObject::Create("Object")));
  // 24 m reaches the enemy at 20 m but not the one at 28 m. Without an AreaRadius, the object
  // reports and does not explode.
  Give<BlastSettings>(&object, [](auto& blast) { blast.Range = 24; });
  AbilityContactEvent contact;
  // The contact names both sides: the object and the enemy that touches it.
  world.Engine().NewEvent(contact).Attach(object).Attach(near.Vehicle).Schedule();
  world.Run(0.1f);
  ASSERT_EQ(Heard<ProjectileHitListEvent>::Events.size(), 1u);
  ASSERT_EQ(Heard<ProjectileHitListEvent>::Events[0].Hits.size(), 1u);
  EXPECT_EQ(Heard<ProjectileHitListEvent>::Events[0].Hits[0].Entity.get(), near.Vehicle);
}

TEST_F(AreaHitTest, AJumpModulePushesTheVehicleUpByItsForce) {
  IEntity& module = world.Engine().CreateEntity("Jump");
  module.JoinGroup<VehicleGroupComponent>(*own.Vehicle);
  auto& settings = Give<VerticalImpulseSettings>(&module, [](auto& s) { s.Force = 10, s.GravityScale = 1; });
  Give<ImpulseAmount>(&module, [](auto& amount) { amount.Value = 1; });
  // Half of the 9.8 used below, so the force of 10 is scaled down to 5.
  Physics::SetGravity({0, -4.9f, 0});
  Send<ActionPairSignal>(&module);
  EXPECT_NEAR(Heard<ImpactEvent>::Events.back().Force().Y, 5, 0.01f);
  Physics::SetGravity({0, -9.8f, 0});
  // With the full gravity, only the ratio of the masses is left: 10 * 2000 / 3000 is about 6.67.
  settings.ScaleByMass = true;
  Send<ActionPairSignal>(&module);
  EXPECT_NEAR(Heard<ImpactEvent>::Events.back().Force().Y, 10 * 2000 / 3000.0f, 0.01f);

  // Presses twice without an answer from the server, so at most one press can count.
  const auto jumps = [&] {
    Heard<ImpactEvent>::Events.clear();
    for (int press = 0; press < 2; ++press) Send<SlotUseRequest>(&module);
    return Heard<ImpactEvent>::Events.size();
  };
  EXPECT_EQ(jumps(), 1u);
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_EQ(jumps(), 0u);
  // Losing and regaining control also clears the use that was never answered, so the module works
  // again.
  own.Vehicle->AddComponentOf<ControlEnabledComponent>();
  EXPECT_EQ(jumps(), 1u) << "the server did not answer the last use";
}
