/*
 * Checks how effects are handed out, timed and given back. With a map, a released effect is
 * switched off and handed out again; without one, it is created active and destroyed in the end.
 * Repeated requests for the same prefab show which objects are free at that moment.
 */
#include "battle/world/effects/effect_placement.h"
#include "battle/world/effects/object_pool.h"
#include "fx/effect_world.h"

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

TEST(EffectPool, LastReturnedEffectIsReusedFirst) {
  EffectWorld world;
  world.AddMap();
  Ref<GameObject> a = Request(world, Spark()), b = Request(world, Spark());
  EXPECT_NE(a, b);
  EXPECT_FALSE(a->ActiveSelf());
  EXPECT_EQ(a->GetTransform()->Root()->Name(), "Map");

  EffectPlacement::Show(a, {1, 2, 3}, Quaternion::Euler(0, 90, 0));
  EffectInstances::Release(a);
  // The release resets the rotation but leaves the position where the effect was shown.
  EXPECT_EQ(a->GetTransform()->Position(), Vector3(1, 2, 3));
  EXPECT_EQ(a->GetTransform()->Rotation(), Quaternion::Identity);
  EffectInstances::Release(b);
  EffectInstances::Release(a);  // ignored, because it was already released
  EXPECT_EQ(Request(world, Spark()), b);
  EXPECT_EQ(Request(world, Spark()), a);
  // The second release of `a` added nothing, so the pool is empty now and a new object is made.
  EXPECT_NE(Request(world, Spark()), a);
}

TEST(EffectPool, LifetimeStartsWithTheActivation) {
  EffectWorld world;
  world.AddMap();
  Ref<GameObject> effect = Request(world, Spark(), 2);
  // These 3 seconds exceed the lifetime of 2, but they do not count while the effect is inactive.
  world.Run(3);
  effect->SetActive(true);
  world.Run(1.9f);
  EXPECT_TRUE(effect->ActiveSelf());
  world.Run(0.2f);
  EXPECT_FALSE(effect->ActiveSelf());

  EXPECT_EQ(Request(world, Spark()), effect);  // keeps its timer
  effect->SetActive(true);
  world.Run(1);
  effect->SetActive(false);  // returns to the pool although it is inactive and gets no frames
  EXPECT_NE(Request(world, Spark()), effect);
  // 1 second passed before the deactivation, so 1.1 more exceed the lifetime of 2.
  world.Run(1.1f);
  EXPECT_EQ(Request(world, Spark()), effect);
}

TEST(EffectPool, EffectsAreCreatedAndDestroyedWithoutAMap) {
  EffectWorld world;
  Ref<GameObject> effect = Request(world, Spark());
  EXPECT_TRUE(effect->ActiveSelf());
  EffectInstances::Release(effect);
  Ref<GameObject> timed = Request(world, Spark(), 1);
  // After 0.9 seconds the released effect is gone, while the one with a lifetime of 1 still
  // exists.
  world.Run(0.9f);
  EXPECT_FALSE(effect);
  EXPECT_TRUE(timed);
  world.Run(0.2f);
  EXPECT_FALSE(timed);
  EffectInstances::Release(effect);  // has no effect
  EXPECT_THROW(Request(world, {}), ArgumentNullError);
}

TEST(EffectPool, RejectsPrefabsThatContainAnotherPooledObject) {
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
  // The object dies while it lies in the pool, so the next `Take` must not hand out the dead
  // entry.
  Object::DestroyImmediate(item->Place()->GetGameObject());
  EXPECT_TRUE(pool->Take());  // a new object
}
