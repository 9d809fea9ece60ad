/*
 * Checks two ways of spawning an effect on a surface: in front of the point a shot hits, and where
 * a projectile hits, through a spawner held by the guns of its vehicle group. Both use the weapon
 * and world of the BeamWeaponTest fixture.
 */
#include "fx/hits/surface_spawners.h"

#include "audio/weapons/shot_sounds.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/projectiles/projectile_state.h"
#include "battle/weapons/targeting/targeting_data.h"
#include "fx/beams/beam_weapon_world.h"
#include "fx/effect_world.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;
using SurfaceSpawnersTest = BeamWeaponTest;

TEST_F(SurfaceSpawnersTest, EffectAppearsInFrontOfTheSurfaceHitByTheFirstRay) {
  auto& settings = world.AddBehaviour<AlongAimEffectSettings>(weapon);
  settings.Prefab = GameObject::Prefab("Splash", [](GameObject&) {});
  settings.Distance = 2;
  RayTargetingResult ray;
  TargetingData pass;
  pass.Direction = Vector3::Forward;
  // The results hold a pointer to ray, so filling in its static hit further down changes what the
  // same shot event reports. The ray must outlive the event.
  pass.Results = {&ray};
  ShotFinishedEvent shot(pass);
  world.Engine().ScheduleEvent(shot, weapon);
  EXPECT_TRUE(Named("Splash (copy)").empty());

  ray.StaticHit = {{0, 0, 30}, Vector3::Back};
  world.Engine().ScheduleEvent(shot, weapon);
  const auto splashes = Named("Splash (copy)");
  ASSERT_EQ(splashes.size(), 1u);
  // The splash stands 2 before the hit: 30 - 2 = 28. Aim and surface normal are exactly opposite
  // here, so a step back along either one gives the same point.
  EXPECT_EQ(splashes[0]->GetTransform()->Position(), Vector3(0, 0, 28));
  EXPECT_EQ(splashes[0]->GetTransform()->Forward(), Vector3::Back);
}

TEST_F(SurfaceSpawnersTest, ProjectileCreatesOneEffectForAllGunsOfItsVehicle) {
  IEntity& second = world.Engine().CreateEntity("Second gun");
  second.JoinGroup<VehicleGroupComponent>(weapon);
  Ref<RotatingClipSoundEffect> spawner = GameObject::Create("Spawner")->AddComponent<RotatingClipSoundEffect>();
  spawner->EffectPrefab =
      GameObject::Prefab("Splash", [](GameObject& object) { object.AddComponent<AudioSource>(); })->GetTransform();
  spawner->Clips = {New<AudioClip>()};
  // Both guns share one spawner and one group. The projectile has no spawner of its own and
  // reaches it through that group, and the count of one below shows that the second gun does not
  // add another splash.
  for (IEntity* gun : {&weapon, &second}) world.AddBehaviour<SurfaceSpawnerComponent>(*gun).Spawner = spawner;
  IEntity& projectile = world.Engine().CreateEntity("Projectile");
  projectile.JoinGroup<VehicleGroupComponent>(weapon);
  projectile.AddComponentOf<ProjectileState>();
  ProjectileSurfaceEvent hit;
  hit.Point = {1, 2, 3};
  world.Engine().ScheduleEvent(hit, projectile);
  ASSERT_EQ(Named("Splash (copy)").size(), 1u);
  EXPECT_EQ(Named("Splash (copy)")[0]->GetTransform()->Position(), Vector3(1, 2, 3));
}
