/*
 * Places an object between the near and far distance and follows its alpha until it settles.
 */
#include "extras/fx/fading/distance_fade.h"

#include "fx/effect_world.h"
#include "fx/fading/fading_test.h"
#include "platform/graphics/camera.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;

TEST(DistanceFade, ObjectsAppearOnlyFromNearby) {
  EffectWorld world;
  world.AddMap();
  const Vector3 camera = Camera::Main()->GetTransform()->Position();
  Ref<GameObject> near = GameObject::Create("Near", AddLook);
  near->GetTransform()->SetPosition(camera + Vector3::Forward * 20);
  IEntity& object = world.Engine().CreateEntity("Object");
  auto& fade = world.AddBehaviour<DistanceFadeSettings>(object);
  fade.NearDistance = 10;
  fade.FarDistance = 30;
  fade.FadeSpeed = 2;
  object.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = near; });
  world.Frame(0.1f);
  world.Frame(0.1f);
  // A speed of 2 takes 0.2 off per frame, so 1 becomes 0.6 after two. The third would reach 0.4
  // but stops at 0.5, as 20 is halfway from 10 to 30.
  EXPECT_NEAR(AlphaOf(near), 0.6f, 0.01f);
  world.Frame(0.1f);
  EXPECT_NEAR(AlphaOf(near), 0.5f, 0.01f);  // final value at this distance
}
