
/*
 * Checks three ways in which objects fade: an effect left by a wreck, a destroyed object that
 * shrinks, and an object whose alpha depends on its distance from the camera. Each test sets
 * durations or distances, advances the time by known amounts and compares the alpha of the
 * material with the expected share.
 */
#include "battle/vehicle/vehicle_state.h"
#include "fx/effect_world.h"
#include "fx/fading/distance_fade.h"
#include "fx/fading/shrink_fade.h"
#include "fx/fading/wreck_effect.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"
#include "platform/machine/testing.h"

using namespace game;
using test::EffectWorld;
using test::Named;

namespace {

const std::string FadeShader =
    Shader::Define({.Name = "FadeTest", .Properties = {{"_Color", PropertyKind::Color, Color(1, 1, 1, 1)}}});

void AddLook(GameObject& object) {
  // A new material for each object keeps their alphas independent.
  object.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(FadeShader)));
}
float AlphaOf(const Ref<GameObject>& object) { return object->GetComponent<Renderer>()->Material()->Color().A; }

}  // namespace

TEST(FadingEffects, WrecksLeaveAnEffectThatFadesAtItsEnd) {
  EffectWorld world;
  world.AddMap();
  Ref<GameObject> model = GameObject::Create("Model");
  model->GetTransform()->SetPosition({3, 0, 0});
  model->AddComponent<FadingEffectSource>()->Prefab = GameObject::Prefab("Scorch", [](GameObject& object) {
    AddLook(object);
    object.Child("Glow", &AddLook);
  });
  IEntity& vehicle = world.AddModel(model);
  auto& fade = world.AddBehaviour<FadingEffectSettings>(vehicle);
  fade.LifeDuration = 10;
  fade.FadeInDuration = 2;
  vehicle.AddComponentOf<DestroyedComponent>();
  Ref<GameObject> scorch = Named("Scorch (copy)").at(0);
  EXPECT_EQ(scorch->GetTransform()->Position(), Vector3(3, 0, 0));
  EXPECT_EQ(AlphaOf(scorch), 0);
  world.Run(0.5f);
  // A quarter of the two-second fade-in has passed.
  EXPECT_NEAR(AlphaOf(scorch), 0.25f, 0.02f);
  world.Run(2);
  EXPECT_EQ(AlphaOf(scorch), 1);
  // Moves the clock from 2.5 to 8.9 seconds without running the frames between, where the effect
  // must still be fully visible.
  Clocks().Real += 8.9 - 2.5;
  world.Frame();
  EXPECT_EQ(AlphaOf(scorch), 1);
  // Two single frames are subtracted, so the next check falls at 9.5 of 10 seconds, when alpha has
  // dropped to one half.
  Clocks().Real += 0.6 - 2 / 60.0;
  world.Frame();
  EXPECT_NEAR(AlphaOf(scorch), 0.5f, 0.01f);
  world.Run(10);
  EXPECT_FALSE(scorch->ActiveSelf());
  vehicle.RemoveComponentOf<DestroyedComponent>();
  vehicle.AddComponentOf<DestroyedComponent>();
  EXPECT_TRUE(scorch->ActiveSelf()) << "it is used again";
  EXPECT_EQ(AlphaOf(scorch->GetTransform()->GetChild(0)->GetGameObject()), 1);
}

TEST(FadingEffects, DestroyedObjectsShrinkAway) {
  EffectWorld world;
  Ref<GameObject> model = GameObject::Create("Model", AddLook);
  IEntity& object = world.AddModel(model);
  auto& settings = world.AddBehaviour<ShrinkFadeSettings>(object);
  settings.Duration = 2;
  settings.TargetScaleXZ = 1;
  object.AddComponentOf<DestroyedComponent>();
  EXPECT_FALSE(object.HasComponentOf<SceneObjectComponent>());
  // One second in frames of 1/60, which is half the duration.
  for (int i = 0; i < 60; ++i) world.Frame();
  EXPECT_NEAR(AlphaOf(model), 0.5f, 0.02f);
  EXPECT_NEAR(model->GetTransform()->LocalScale().Y, 0.75f, 0.01f);
  EXPECT_EQ(model->GetTransform()->LocalScale().X, 1);
  world.Run(1.1f);
  // The reference turns false because the model has been destroyed, not just hidden.
  EXPECT_FALSE(model);
}

TEST(FadingEffects, ObjectsAppearFromNear) {
  EffectWorld world(true);
  world.AddMap();  // with a camera at the origin
  Ref<GameObject> near = GameObject::Create("Near", AddLook);
  // At 20 units the object is midway between 10 and 30, so its alpha should settle at (30 - 20) /
  // (30 - 10) = 0.5.
  near->GetTransform()->SetPosition({0, 0, 20});
  IEntity& object = world.Engine().CreateEntity("Object");
  auto& fade = world.AddBehaviour<DistanceFadeSettings>(object);
  fade.NearDistance = 10;
  fade.FarDistance = 30;
  fade.FadeSpeed = 2;
  object.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = near; });
  world.Frame(0.1f);
  world.Frame(0.1f);
  // A speed of 2 changes alpha by 0.2 in each frame of 0.1 seconds, so two frames lead from 1 to
  // 0.6. A third full step would give 0.4, but the fade stops at its goal.
  EXPECT_NEAR(AlphaOf(near), 0.6f, 0.01f);
  world.Frame(0.1f);
  EXPECT_NEAR(AlphaOf(near), 0.5f, 0.01f);  // and not beyond
}
