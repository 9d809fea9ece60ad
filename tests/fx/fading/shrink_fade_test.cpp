/*
 * Checks half of a two-second shrink and then its end, when the model is destroyed.
 */
#include "fx/fading/shrink_fade.h"

#include "battle/vehicle/vehicle_state.h"
#include "fx/effect_world.h"
#include "fx/fading/fading_test.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;

TEST(ShrinkFade, DestroyedObjectsShrinkAndDisappear) {
  EffectWorld world;
  Ref<GameObject> model = GameObject::Create("Model", AddLook);
  IEntity& object = world.AddModel(model);
  auto& settings = world.AddBehaviour<ShrinkFadeSettings>(object);
  settings.Duration = 2;
  settings.TargetScaleXZ = 1;
  object.AddComponentOf<DestroyedComponent>();
  EXPECT_FALSE(object.HasComponentOf<SceneObjectComponent>());
  // These 60 frames make one second, half the duration: alpha is 0.5 and the height 0.75, while a
  // target of 1 keeps the width.
  for (int i = 0; i < 60; ++i) world.Frame();
  EXPECT_NEAR(AlphaOf(model), 0.5f, 0.02f);
  EXPECT_NEAR(model->GetTransform()->LocalScale().Y, 0.75f, 0.01f);
  EXPECT_EQ(model->GetTransform()->LocalScale().X, 1);
  world.Run(1.1f);
  EXPECT_FALSE(model);
}
