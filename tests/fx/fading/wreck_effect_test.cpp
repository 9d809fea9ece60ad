/*
 * Follows the effect a wreck leaves behind through its whole life: it appears where the model
 * stands, fades in, stays, fades out and is switched off for later use. The long middle part is
 * skipped by moving the real clock.
 */
#include "fx/fading/wreck_effect.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "fx/effect_world.h"
#include "fx/fading/fading_test.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;

TEST(WreckEffect, WreckLeavesAnEffectThatFadesOut) {
  EffectWorld world;
  world.AddMap();
  Ref<GameObject> model = GameObject::Create("Model");
  model->AddComponent<FadingEffectSource>()->Prefab = GameObject::Prefab("Scorch", [](GameObject& object) {
    AddLook(object);
    object.Child("Glow", &AddLook);
  });
  IEntity& vehicle = world.AddModel(model);
  auto& fade = world.AddBehaviour<FadingEffectSettings>(vehicle);
  fade.LifeDuration = 10;
  fade.FadeInDuration = 2;
  vehicle.AddComponentOf<DestroyedComponent>();
  EXPECT_TRUE(Named("Scorch (copy)").empty()) << "it has no place yet";
  model->GetTransform()->SetPosition({3, 0, 0});
  vehicle.AddComponentOf<PartsShownMarker>();
  Ref<GameObject> scorch = Named("Scorch (copy)").at(0);
  EXPECT_EQ(scorch->GetTransform()->Position(), Vector3(3, 0, 0));
  EXPECT_EQ(AlphaOf(scorch), 0);
  world.Run(0.5f);
  EXPECT_NEAR(AlphaOf(scorch), 0.25f, 0.02f);
  world.Run(2);
  EXPECT_EQ(AlphaOf(scorch), 1);
  // After 2.5 seconds of running this moves the clock to 8.9, just before the fade begins.
  Clocks().Real += 8.9 - 2.5;
  world.Frame();
  EXPECT_EQ(AlphaOf(scorch), 1);
  // Less the two frames run around it, this reaches 9.5 seconds, halfway through the last second
  // of the ten.
  Clocks().Real += 0.6 - 2 / 60.0;
  world.Frame();
  EXPECT_NEAR(AlphaOf(scorch), 0.5f, 0.01f);
  world.Run(10);
  EXPECT_FALSE(scorch->ActiveSelf());
  // Destroying the vehicle again must bring back the same object, which was only deactivated.
  vehicle.RemoveComponentOf<DestroyedComponent>();
  vehicle.AddComponentOf<DestroyedComponent>();
  EXPECT_TRUE(scorch->ActiveSelf()) << "it is used again";
  EXPECT_EQ(AlphaOf(scorch->GetTransform()->GetChild(0)->GetGameObject()), 1);
}
