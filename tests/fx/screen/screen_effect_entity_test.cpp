/*
 * Checks that a behaviour on a scene object learns its entity once that entity has both the screen
 * effect marker and a scene object component that points at the object. No frame runs between
 * adding them and the check.
 */
#include "fx/screen/screen_effect_entity.h"

#include <gtest/gtest.h>

#include "fx/effect_world.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/testing.h"
#include "platform/machine/quality.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;
using namespace test;

TEST(ScreenEffectEntity, BecomePartOfTheirEntity) {
  test::EffectWorld world;
  Ref<GameObject> object = GameObject::Create("Effect");
  Ref<ScreenEffectBehaviour> binding = object->AddComponent<ScreenEffectBehaviour>();
  IEntity& entity = world.Engine().CreateEntity("Effect");
  entity.AddComponentOf<ScreenEffectMarker>();
  entity.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = object; });
  EXPECT_EQ(binding->Entity.get(), &entity);
}
