#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/projectile_events.h"
#include "battle/weapons/weapon_state.h"
#include "fx/effect_placement.h"
#include "fx/effect_world.h"
#include "fx/hit_effects.h"
#include "fx/object_pool.h"
#include "fx/particle_copies.h"
#include "fx/persistent_effect.h"
#include "fx/vehicle_model/renderer_state.h"
#include "services/hits/hit_list_event.h"

using namespace game;
using test::BattleVehicle;
using test::EffectWorld;
using test::Named;

namespace {

Ref<GameObject> Spark() {
  return GameObject::Prefab("Spark", [](GameObject&) {});
}
Ref<GameObject> Request(EffectWorld& world, const Ref<GameObject>& prefab, float lifetime = -1) {
  return EffectPlacement::Request(world.Engine(), prefab, lifetime);
}

}  // namespace

TEST(EffectPool, TheLastEffectThatCameBackGoesOutFirst) {
  EffectWorld world;
  world.AddMap();
  Ref<GameObject> a = Request(world, Spark()), b = Request(world, Spark());
  EXPECT_NE(a, b);
  EXPECT_FALSE(a->ActiveSelf());
  EXPECT_EQ(a->GetTransform()->Root()->Name(), "Map");

  EffectPlacement::Show(a, {1, 2, 3}, Quaternion::Euler(0, 90, 0));
  EffectInstances::Release(a);
  EXPECT_EQ(a->GetTransform()->Position(), Vector3(1, 2, 3));
  EXPECT_EQ(a->GetTransform()->Rotation(), Quaternion::Identity);
  EffectInstances::Release(b);
  EffectInstances::Release(a);  // free already
  EXPECT_EQ(Request(world, Spark()), b);
  EXPECT_EQ(Request(world, Spark()), a);
  EXPECT_NE(Request(world, Spark()), a);
}

TEST(EffectPool, ALifetimeBeginsWithTheActivation) {
  EffectWorld world;
  world.AddMap();
  Ref<GameObject> effect = Request(world, Spark(), 2);
  world.Run(3);
  effect->SetActive(true);
  world.Run(1.9f);
  EXPECT_TRUE(effect->ActiveSelf());
  world.Run(0.2f);
  EXPECT_FALSE(effect->ActiveSelf());

  EXPECT_EQ(Request(world, Spark()), effect);  // keeps its timer
  effect->SetActive(true);
  world.Run(1);
  effect->SetActive(false);  // it hid itself and gets no frames; it has to go back all the same
  EXPECT_NE(Request(world, Spark()), effect);
  world.Run(1.1f);
  EXPECT_EQ(Request(world, Spark()), effect);
}

TEST(EffectPool, WithoutAMapEffectsAreMadeAndDestroyed) {
  EffectWorld world;
  Ref<GameObject> effect = Request(world, Spark());
  EXPECT_TRUE(effect->ActiveSelf());
  EffectInstances::Release(effect);
  Ref<GameObject> timed = Request(world, Spark(), 1);
  world.Run(0.9f);
  EXPECT_FALSE(effect);
  EXPECT_TRUE(timed);
  world.Run(0.2f);
  EXPECT_FALSE(timed);
  EffectInstances::Release(effect);  // nothing
  EXPECT_THROW(Request(world, {}), ArgumentNullError);
}

TEST(EffectPool, RefusesPrefabsWithAnotherPooledObject) {
  EffectWorld world;
  world.AddMap();
  Ref<GameObject> odd = GameObject::Prefab("Odd", [](GameObject& object) { object.AddComponent<PooledObject>(); });
  EXPECT_FALSE(Request(world, odd));
  EXPECT_EQ(LogLines().back().Type, LogType::Warning);

  EXPECT_FALSE(ObjectPool::Create<Transform>("Effects/Odd", {}));
  Resources::Add("Effects/Odd", odd);
  Ref<ObjectPool> pool = ObjectPool::Create<PooledObject>("Effects/Odd", {});
  Ref<IPooledObject> item = pool->Take();
  EXPECT_EQ(item->GetPool(), pool);
  item->Release(true);
  Object::DestroyImmediate(item->Place()->GetGameObject());
  EXPECT_TRUE(pool->Take());  // another one
}

TEST(HitEffects, ShowEachHitOrTheMiddleOfAll) {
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
  HitListEvent shot({near, far, near}, StaticHit{{9, 9, 9}, Vector3::Up});
  world.Engine().ScheduleEvent(shot, weapon);
  auto sparks = Named("Spark (copy)");
  ASSERT_EQ(sparks.size(), 4u);
  EXPECT_EQ(sparks[1]->GetTransform()->Position(), far.Position);
  EXPECT_EQ(sparks[3]->GetTransform()->Position(), Vector3(9, 9, 9));
  auto clouds = Named("Cloud (copy)");
  ASSERT_EQ(clouds.size(), 1u);
  EXPECT_EQ(clouds[0]->GetTransform()->Position(), Vector3(3, 0, 3));

  world.Run(2.1f);
  EXPECT_TRUE(Named("Spark (copy)").empty());
  EXPECT_EQ(Request(world, Spark()), sparks[3]);
  world.Engine().ScheduleEvent(HitListEvent(), weapon);
  EXPECT_TRUE(Named("Spark (copy)").empty());
}

TEST(PersistentEffect, OutlivesItsPoolAndStillEnds) {
  EffectWorld world;
  world.AddMap();
  IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
  Ref<GameObject> model = GameObject::Create("Model");
  model->GetTransform()->SetPosition({5, 0, 0});
  vehicle.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
  world.AddBehaviour<PersistentEffectSettings>(vehicle).Prefab = Spark();
  world.Engine().ScheduleEvent(VehicleExplodedEvent(), vehicle);

  Ref<GameObject> smoke = Named("Spark (copy)").at(0);
  Object::Destroy(world.MapRoot());
  world.Run(1);
  ASSERT_TRUE(smoke);
  EXPECT_EQ(smoke->GetTransform()->Position(), Vector3(5, 0, 0));
  world.Run(6.1f);
  EXPECT_FALSE(smoke);
}

TEST(HitEffects, ProjectilesShowWhereTheyEnd) {
  EffectWorld world;
  world.AddMap();
  IEntity& weapon = world.AddWeapon();
  world.AddBehaviour<HitEffectSettings>(weapon).Prefab = Spark();
  IEntity& projectile = world.Engine().CreateEntity("Projectile");
  projectile.JoinGroup<VehicleGroupComponent>(weapon);
  ProjectileSurfaceEvent end;
  end.Point = {1, 0, 7};
  world.Engine().ScheduleEvent(end, projectile);
  EXPECT_EQ(Named("Spark (copy)").at(0)->GetTransform()->Position(), end.Point);
}

TEST(HitEffects, LeanWithWhatWasHit) {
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
  hit.Point = {0, 1, -2};
  hit.Direction = Vector3::Forward;
  HitListEvent shot({hit}, StaticHit{{0, 0, 50}, Vector3::Up});
  world.Engine().ScheduleEvent(shot, weapon);
  ASSERT_EQ(Named("Spark (copy)").size(), 2u);  // marks are seen, also when they come from a pool
  EXPECT_EQ(Named("Spark (copy)")[0]->GetTransform()->Position(),
            tank.Body().GetTransform()->TransformPoint(hit.Point));
  auto dents = Named("Dent (copy)");
  ASSERT_EQ(dents.size(), 2u);
  EXPECT_EQ(dents[0]->GetTransform()->Position(),
            tank.Body().GetTransform()->TransformPoint(hit.Point) - Vector3(0, 0, 2));
  EXPECT_TRUE(dents[0]->GetComponent<ParticleSystem>()->IsPlaying());
  EXPECT_EQ(dents[1]->GetTransform()->Position(), Vector3(0, 0, 48));

  weapon.AddComponentOf<CurrentTarget>().Surface = StaticHit{{0, 0, 30}, Vector3::Up};
  world.Shoot(weapon);
  EXPECT_EQ(Named("Dent (copy)").size(), 3u);
  effect.Enabled = false;
  world.Shoot(weapon);
  EXPECT_EQ(Named("Dent (copy)").size(), 3u);
}

TEST(ParticleCopies, LastAsLongAsWhatTheyShow) {
  EffectWorld world;
  world.AddMap();
  Ref<ParticleSystem> source = GameObject::Create("Aura")->AddComponent<ParticleSystem>();
  source->Main.Duration = 3;
  for (auto [left, seconds] : {std::pair(10.0f, 3.0f), {1.0f, 1.0f}}) {
    IEntity& entity = world.Engine().CreateEntity("State");
    Ref<ParticleCopyRequest> copy = GameObject::Create("Part")->AddComponent<ParticleCopyRequest>();
    copy->Source = source;
    copy->LocalPositionSource = copy->Parent = source->GetTransform();
    entity.AddComponent(copy);
    if (left == 1) {  // as a wreck has it
      entity.AddComponentOf<FadeDeadline>([&](auto& wreck) { wreck.EndTime = GameTime::Now() + left; });
    } else {
      entity.AddComponentOf<ClockedParticleCopy>([&](auto& state) { state.Duration = left; });
    }
    Ref<GameObject> aura = Named("Aura (copy)").at(0);
    EXPECT_TRUE(aura->GetComponent<ParticleSystem>()->IsPlaying());
    world.Run(seconds - 0.1f);
    EXPECT_TRUE(aura->ActiveSelf());
    world.Run(0.2f);
    EXPECT_FALSE(aura->ActiveSelf());
  }
}
