/*
 * Links a scene object to an entity that carries the effect marker and checks that the behaviour
 * on that object then knows its entity.
 */
#include "extras/fx/screen/screen_effect_entity.h"

#include <gtest/gtest.h>

#include "fx/effect_world.h"

using namespace game;
using namespace test;

TEST(ScreenEffectEntity, BehaviourIsBoundToTheEffectsEntity) {
  test::EffectWorld world;
  Ref<GameObject> object = GameObject::Create("Effect");
  Ref<ScreenEffectBehaviour> binding = object->AddComponent<ScreenEffectBehaviour>();
  IEntity& entity = world.Engine().CreateEntity("Effect");
  entity.AddComponentOf<ScreenEffectMarker>();
  // The marker is already present at this point, and the binding happens on this call, without a
  // frame.
  entity.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = object; });
  EXPECT_EQ(binding->Entity.get(), &entity);
}
