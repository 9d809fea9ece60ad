/*
 * Runs a world-wide shader effect through its life: off, appearing, full, pulsing, vanishing and
 * off again. Strength, flash and position are global shader values, so the tests read them from
 * Shader and not from the effect. The first test calls Begin and StartPulse itself and follows the
 * events; the second steers the effect with components on the device entity and follows the state
 * components.
 */
#include "extras/fx/vehicle_model/world/global_effect.h"

#include "fx/vehicle_model/model_world.h"
#include "model/vehicle/model_objects.h"

using namespace test;

namespace {

class GlobalEffectTest : public ModelTest {
 protected:
  GlobalEffectTest() : ModelTest({"GlobalEffectSystem"}) {}
};

}  // namespace

TEST_F(GlobalEffectTest, WorldEffectGrowsFlashesPulsesAndDisappears) {
  watched = {"GlobalEffectAppearEvent", "GlobalEffectFullEvent", "GlobalEffectPulseEvent", "GlobalEffectVanishEvent",
             "GlobalEffectOffEvent"};
  IEntity& device = world.Engine().CreateEntity("Device");
  Ref<GameObject> centre = GameObject::Create("Centre"), sky = GameObject::Create("Sky");
  centre->GetTransform()->SetPosition({1, 2, 3});
  Ref<GlobalShaderEffect> effect = GameObject::Create("Effect")->AddComponent<GlobalShaderEffect>();
  effect->FlashSound = NewSound("Flash");
  effect->RampSound = NewSound("Ramp");
  effect->EndSound = NewSound("End");
  effect->StartSound = NewSound("Start");
  // The switch keeps the sky hidden while no effect is active and shows it once one has begun.
  GameObject::Create("Switch")->AddComponent<GlobalEffectObjectSwitch>()->Object = sky;
  effect->Init(device, centre->GetTransform());
  world.Frame();
  EXPECT_FALSE(sky->ActiveSelf());
  auto strength = [] { return Shader::GetGlobalFloat(GlobalShaderEffect::StrengthId); };
  auto flash = [] { return Shader::GetGlobalFloat(GlobalShaderEffect::FlashId); };

  effect->Begin();
  EXPECT_EQ(Shader::GetGlobalVector(GlobalShaderEffect::PositionId), Vector4(1, 2, 3, 1));
  Run(0.3f);
  EXPECT_TRUE(sky->ActiveSelf());
  EXPECT_NEAR(strength(), 0.6f, 0.04f);
  // A pulse asked for before the full state makes the effect vanish instead. It then ends up off
  // and can be begun again.
  effect->StartPulse();
  EXPECT_EQ(events.back(), "GlobalEffectVanishEvent") << "it was not strong enough yet";
  Run(1.6f);
  EXPECT_EQ(events.back(), "GlobalEffectOffEvent");
  EXPECT_FALSE(GlobalShaderEffect::AnyActive.Get());

  effect->Begin();
  // The full event falls between 14.9 and 15.1 seconds after Begin, long after the strength has
  // started to rise: it was about 0.6 at 0.3 seconds.
  Run(14.9f);
  EXPECT_EQ(events.back(), "GlobalEffectAppearEvent");
  Run(0.2f);
  EXPECT_EQ(events.back(), "GlobalEffectFullEvent");
  EXPECT_EQ(flash(), 0);
  Run(1);
  EXPECT_GT(flash(), 0.2f);
  EXPECT_LE(flash(), 0.375f);
  Run(0.5f);
  EXPECT_GT(flash(), 0.8f) << "held for half a second, then it jumps to full and falls";
  // The pulse clears the flash at once, takes the strength down to about 0.25 after one second and
  // has it back at 1 after about two. Vanishing then follows without another call.
  effect->StartPulse();
  EXPECT_EQ(flash(), 0);
  Run(1);
  EXPECT_NEAR(strength(), 0.25f, 0.02f);
  Run(1.1f);
  EXPECT_NEAR(strength(), 1, 0.02f);
  Run(20);
  EXPECT_EQ(events.back(), "GlobalEffectVanishEvent");
  Run(1.6f);
  EXPECT_EQ(effect->State, GlobalShaderEffect::Off);
}

TEST_F(GlobalEffectTest, DevicePlaysItsEffect) {
  IEntity& device = world.Engine().CreateEntity("Device");
  Ref<GlobalShaderEffect> effect = GameObject::Create("Effect")->AddComponent<GlobalShaderEffect>();
  for (auto sound : {&GlobalShaderEffect::FlashSound, &GlobalShaderEffect::RampSound, &GlobalShaderEffect::EndSound,
                     &GlobalShaderEffect::StartSound}) {
    (*effect).*sound = NewSound("Sound");
  }
  effect->MaxRadius = 10;
  // Half a second of growth puts the full state within the 0.6 seconds run below.
  effect->GrowSeconds = 0.5f;
  device.AddComponent(effect);
  device.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = effect->GetGameObject(); });
  EXPECT_TRUE(device.HasComponentOf<WorldEffectOffState>());
  device.AddComponentOf<WorldEffectOn>();
  EXPECT_TRUE(device.HasComponentOf<WorldEffectAppearingState>());
  world.Run(0.6f);
  EXPECT_TRUE(device.HasComponentOf<WorldEffectFullState>());
  EXPECT_FALSE(device.HasComponentOf<WorldEffectAppearingState>());
  // This starts the pulse while WorldEffectOn is still present; that component is removed before
  // the device is expected to be off.
  device.AddComponentOf<WorldEffectEnding>();
  EXPECT_TRUE(device.HasComponentOf<WorldEffectPulsingState>());
  device.RemoveComponentOf<WorldEffectOn>();
  world.Run(1.6f);
  EXPECT_TRUE(device.HasComponentOf<WorldEffectOffState>());
}
