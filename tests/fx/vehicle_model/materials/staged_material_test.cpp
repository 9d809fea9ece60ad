/*
 * The effect has four stages, each announced by an event: fading in, on, fading out and off. A
 * marker component on the hull switches it, and the hull's effect also drives the materials of the
 * turret.
 */
#include "fx/vehicle_model/materials/staged_material.h"

#include "fx/vehicle_model/transition_world.h"

using namespace test;
using StagedMaterialTest = TransitionTest;

TEST_F(StagedMaterialTest, StagedEffectFadesInAndOutAndSendsEvents) {
  watched = {"KeyedFlagEvent", "MaterialFadingInEvent", "MaterialOnEvent", "MaterialFadingOutEvent",
             "MaterialOffEvent"};
  IEntity& hull = AddPart("Hull");
  Ref<StagedMaterialEffect> effect = GameObject::Create("Effect")->AddComponent<StagedMaterialEffect>();
  effect->Textures = {noise};
  effect->TransitionShader = NewShader("Dissolve");
  effect->OnShader = NewShader("Ice");
  effect->FadeInCurve = effect->FadeOutCurve = straight;
  effect->FadeInSound = NewSound("In");
  effect->FadeOutSound = NewSound("Out");
  hull.AddComponent(effect);
  IEntity& turret = AddPart("Turret", &hull);
  // The effect reports its resting stage as soon as it is added.
  EXPECT_EQ(events, std::vector<std::string>{"MaterialOffEvent"});
  events.clear();

  hull.AddComponentOf<MaterialEffectOn>();
  EXPECT_EQ(events, (std::vector<std::string>{"KeyedFlagEvent", "MaterialFadingInEvent"}));
  EXPECT_TRUE(hull.HasComponentOf<MaterialFadingInState>());
  Run(1);
  EXPECT_NEAR(Values(MaterialOf(turret)).first, 1.01f, 1e-5f);
  // The second value lags by 0.3 s, so after 1 s it is at 0.7 × 70 = 49. The fade in therefore
  // ends at 1.3 s, which the next run passes.
  EXPECT_NEAR(Values(MaterialOf(turret)).second, 49, 1e-3f);
  Run(0.32f);
  EXPECT_EQ(events.back(), "MaterialOnEvent");
  EXPECT_EQ(Values(MaterialOf(hull)), std::pair(1.01f, 70.0f));
  EXPECT_EQ(MaterialOf(hull).Shader(), effect->OnShader);
  EXPECT_FALSE(hull.HasComponentOf<MaterialFadingInState>());

  hull.RemoveComponentOf<MaterialEffectOn>();
  // Fading out has no such lag at its end: it is over after 1 s.
  Run(0.9f);
  EXPECT_EQ(events.back(), "MaterialFadingOutEvent");
  Run(0.1f);
  EXPECT_EQ(events.back(), "MaterialOffEvent");
  EXPECT_EQ(MaterialOf(hull).Shader(), effect->TransitionShader) << "the last one stays";

  // With this component the second value ends at 0 instead of 70, even though the component came
  // after the turret.
  hull.AddComponentOf<PlainMaterialEffect>();  // added after its gun
  hull.AddComponentOf<MaterialEffectOn>();
  Run(1.32f);
  EXPECT_EQ(Values(MaterialOf(hull)), std::pair(1.01f, 0.0f));
}
