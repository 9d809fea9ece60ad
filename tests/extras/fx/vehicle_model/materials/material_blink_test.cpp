/*
 * Runs one blink over a hull and its turret in simulated time. Init hands over the parts and
 * leaves the effect disabled, Begin starts the pulses, and after the total duration the effect
 * sends its event and disables itself.
 */
#include "extras/fx/vehicle_model/materials/material_blink.h"

#include "fx/vehicle_model/transition_world.h"
#include "platform/graphics/skinned_mesh_renderer.h"

using namespace test;
using MaterialBlinkTest = TransitionTest;

TEST_F(MaterialBlinkTest, PulsesAndPausesFillTheDurationOfABlink) {
  watched = {"BlinkEndedEvent"};
  IEntity& hull = AddPart("Hull");
  IEntity& turret = AddPart("Turret", &hull);
  Ref<MaterialBlinkEffect> blink = GameObject::Create("Blink")->AddComponent<MaterialBlinkEffect>();
  blink->TotalDuration = 2.5f;
  // Flat curves make the level independent of the exact moment within a pulse, so 0.25 or 0.75
  // tells which curve is in use.
  blink->CurveA = AnimationCurve::Linear(0, 0.25f, 1, 0.25f);
  blink->CurveB = AnimationCurve::Linear(0, 0.75f, 1, 0.75f);
  auto part = [](IEntity& entity) {
    Ref<Renderer> look = entity.GetComponentOf<PartRendererComponent>().Renderer;
    return MaterialBlinkEffect::Part{entity.Share(), look, look->GetTransform()};
  };
  part(turret).Transform->SetLocalEulerAngles({0, 90, 0});
  blink->Init(part(hull), part(turret));
  EXPECT_FALSE(blink->Enabled());
  blink->Begin(NewShader("Blink"));
  EXPECT_NEAR(blink->PauseDuration, 1 / 6.0f, 1e-6f);
  auto level = [&](IEntity& entity) { return MaterialOf(entity).GetFloat(MaterialBlinkEffect::LevelId); };
  EXPECT_EQ(level(hull), 0);
  Run(0.6f);
  EXPECT_EQ(level(hull), 0.25f);
  Run(1.1f);
  EXPECT_EQ(level(turret), 0.75f) << "the second pulse follows the other curve";
  EXPECT_NEAR(MaterialOf(turret).GetFloat(MaterialBlinkEffect::AngleId), -Mathf::Pi / 2, 1e-5f);
  EXPECT_TRUE(events.empty());
  // The runs add up to 0.6 + 1.1 + 1 = 2.7 seconds, just past the total of 2.5, while the check
  // before this came at 1.7.
  Run(1);
  EXPECT_EQ(events.size(), 1u);
  EXPECT_FALSE(blink->Enabled());
}
