/*
 * Sends hits to a weapon and checks where its effects appear. Depending on the settings on the
 * weapon, an effect is placed at each hit, in the middle of all hits, or somewhat in front of the
 * point that was hit. The tests find the placed copies by name and compare their number and
 * positions. Hits come from an event with a list, from a projectile's end or from the weapon's
 * current target.
 */
#include "fx/hits/hit_effects.h"

#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/world/effects/effect_placement.h"
#include "fx/effect_world.h"
#include "platform/graphics/particles.h"

using namespace game;
using test::BattleVehicle;
using test::EffectWorld;
using test::Named;

static Ref<GameObject> Spark() {
  return GameObject::Prefab("Spark", [](GameObject&) {});
}

TEST(HitEffects, AppearAtEachHitOrInTheMiddleOfAllHits) {
  EffectWorld world;
  world.AddMap();
  IEntity& weapon = world.Engine().CreateEntity("Weapon");
  world.AddBehaviour<HitEffectSettings>(weapon).Prefab = Spark();
  Ref<GameObject> cloud = GameObject::Prefab("Cloud", [](GameObject&) {});
  auto& centre = world.AddBehaviour<HitCentreEffectSettings>(weapon);
  centre.TargetHitsPrefab = cloud;
  centre.TargetHitsLifetime = 2;

  HitSnapshot near, far;
  near.Position = {2, 0, 0};
  far.Position = {4, 0, 6};
  // Three hits and the static one give four sparks, in this order, so index 3 is the static hit. A
  // repeated hit gets its own spark.
  HitListEvent shot({near, far, near}, StaticHit{{9, 9, 9}, Vector3::Up});
  world.Engine().ScheduleEvent(shot, weapon);
  auto sparks = Named("Spark (copy)");
  ASSERT_EQ(sparks.size(), 4u);
  EXPECT_EQ(sparks[1]->GetTransform()->Position(), far.Position);
  EXPECT_EQ(sparks[3]->GetTransform()->Position(), Vector3(9, 9, 9));
  auto clouds = Named("Cloud (copy)");
  ASSERT_EQ(clouds.size(), 1u);
  // This is the middle between the outermost target hits, (2, 0, 0) and (4, 0, 6). An average
  // would count the repeated hit twice and give (2.67, 0, 2), and the static hit plays no part.
  EXPECT_EQ(clouds[0]->GetTransform()->Position(), Vector3(3, 0, 3));

  world.Run(2.1f);
  EXPECT_TRUE(Named("Spark (copy)").empty());
  // An expired spark goes back to its pool, so a new request returns an existing instance.
  EXPECT_EQ(EffectPlacement::Request(world.Engine(), Spark()), sparks[3]);
  // A shot without any hits must place nothing.
  world.Engine().ScheduleEvent(HitListEvent(), weapon);
  EXPECT_TRUE(Named("Spark (copy)").empty());
}

TEST(HitEffects, AppearWhereProjectilesEnd) {
  EffectWorld world;
  world.AddMap();
  IEntity& weapon = world.AddWeapon();
  world.AddBehaviour<HitEffectSettings>(weapon).Prefab = Spark();
  IEntity& projectile = world.Engine().CreateEntity("Projectile");
  // The projectile has no effect settings of its own; the shared group leads to those of the
  // weapon.
  projectile.JoinGroup<VehicleGroupComponent>(weapon);
  ProjectileSurfaceEvent end;
  end.Point = {1, 0, 7};
  world.Engine().ScheduleEvent(end, projectile);
  EXPECT_EQ(Named("Spark (copy)").at(0)->GetTransform()->Position(), end.Point);
}

TEST(HitEffects, AppearInFrontOfTheTarget) {
  EffectWorld world;
  world.AddMap();
  world.LevelGround();
  BattleVehicle tank = world.Add({.Position = {0, 0, 20}});
  IEntity& weapon = world.AddWeapon();
  auto& effect = world.AddBehaviour<HitPointEffectSettings>(weapon);
  world.AddBehaviour<HitMarkEffectSettings>(weapon).Prefab = Spark();
  effect.Prefab = GameObject::Prefab("Dent", [](GameObject& object) { object.AddComponent<ParticleSystem>(); });
  effect.BackOffset = 2;
  effect.Lifetime = 3;
  HitSnapshot hit;
  hit.Entity = tank.Vehicle->Share();
  // This point is relative to the target, so the checks below convert it to world space with the
  // body's transform.
  hit.Point = {0, 1, -2};
  hit.Direction = Vector3::Forward;
  HitListEvent shot({hit}, StaticHit{{0, 0, 50}, Vector3::Up});
  world.Engine().ScheduleEvent(shot, weapon);
  ASSERT_EQ(Named("Spark (copy)").size(), 2u);  // the marks also appear when they come from a pool
  EXPECT_EQ(Named("Spark (copy)")[0]->GetTransform()->Position(),
            tank.Body().GetTransform()->TransformPoint(hit.Point));
  auto dents = Named("Dent (copy)");
  ASSERT_EQ(dents.size(), 2u);
  // The dent lies 2 units, the back offset, against the hit's forward direction.
  EXPECT_EQ(dents[0]->GetTransform()->Position(),
            tank.Body().GetTransform()->TransformPoint(hit.Point) - Vector3(0, 0, 2));
  EXPECT_TRUE(dents[0]->GetComponent<ParticleSystem>()->IsPlaying());
  // The static hit is moved back along the line of fire too, from 50 to 48, and not along its
  // upward normal.
  EXPECT_EQ(dents[1]->GetTransform()->Position(), Vector3(0, 0, 48));

  // This time the point comes from the current target, which adds one dent to the two that are
  // still there.
  weapon.AddComponentOf<CurrentTarget>().Surface = StaticHit{{0, 0, 30}, Vector3::Up};
  world.Shoot(weapon);
  EXPECT_EQ(Named("Dent (copy)").size(), 3u);
  // Disabled settings place nothing, so the number stays at three.
  effect.Enabled = false;
  world.Shoot(weapon);
  EXPECT_EQ(Named("Dent (copy)").size(), 3u);
}
