/*
 * Plays a muzzle flash with two lights and several particle systems, first alone and then on a
 * weapon. The lights follow a curve over time and give way to walls, and the quality settings can
 * turn them off while the particles go on. On a weapon, the firing state starts and stops the
 * flash.
 */
#include "fx/weapons/flash_light.h"

#include "battle/weapons/firing/trigger_state.h"
#include "fx/effect_world.h"
#include "model/options/game_settings.h"
#include "platform/runtime/runtime.h"
#include "services/math/bit_mask.h"
#include "services/math/game_layers.h"

using namespace game;
using test::EffectWorld;

namespace {

// Both lights rise from 0 to 4 within 0.2 s; the second rests 10 ahead, where a wall can come in
// its way.
void BuildFlash(GameObject& object) {
  object.AddComponent<ParticleSystem>();
  auto flash = object.AddComponent<ParticleFlashLightEffect>();
  flash->LightA = object.Child("A")->AddComponent<Light>();
  flash->LightB = object.Child("B")->AddComponent<Light>();
  flash->LightB->GetTransform()->SetLocalPosition({0, 0, 10});
  flash->IntensityCurveA = flash->IntensityCurveB = AnimationCurve::Linear(0, 0, 0.2f, 4);
  for (auto& particles : flash->ExtraParticles) particles = object.Child("More")->AddComponent<ParticleSystem>();
}

}  // namespace

TEST(FlashLight, FlaresUpAndStaysInFrontOfWalls) {
  Runtime runtime;
  Ref<ParticleFlashLightEffect> flash =
      GameObject::Create("Flash", &BuildFlash)->GetComponent<ParticleFlashLightEffect>();
  flash->Play();
  runtime.Frame(0);  // no light yet
  // This runs well past the end of the curve, so the light stays at the last value.
  runtime.Advance(0.5f, 0.1f);
  EXPECT_EQ(flash->LightA->Intensity, 4);
  GameObject::Create("Wall", [](GameObject& wall) {
    wall.Layer = GameLayers[16];
    wall.GetTransform()->SetPosition({0, 0, 3.5f});
    wall.AddComponent<BoxCollider>();
  });
  runtime.Frame(0.0625f);
  // The near side of the wall is at 3, which is 7 short of the light's place; a frame of 1/16 s
  // covers a quarter of that way.
  EXPECT_NEAR(flash->LightB->GetTransform()->LocalPosition().Z, 10 - 7 / 4.0f, 0.01f);
  flash->Stop();
  runtime.Advance(0.3f, 0.1f);
  EXPECT_FALSE(flash->LightA->Enabled());
  EXPECT_FALSE(flash->Enabled());

  EffectQualitySettings low;
  low.LightsEnabled = false;
  low.ParticleLimitsA = {10, 20, 30};
  flash->ApplyEffectQuality(low);
  flash->Play();
  runtime.Frame(0.1f);
  EXPECT_FALSE(flash->LightA->Enabled());
  // Each extra particle system takes the limit with its own index, here the third.
  EXPECT_EQ(flash->ExtraParticles[2]->Main.MaxParticles, 30);
  // Layers are bits of a 32-bit mask, so 31 is the highest valid one.
  EXPECT_THROW(flash->AddCollisionLayer(32), BitIndexException);
}

TEST(FlashLight, ShinesAtTheMuzzleWhileFiringIfTheOptionsAllowIt) {
  EffectWorld world;
  for (bool hasLights : {true, false}) {
    *GameSettings::Instance = std::make_shared<GameSettings>();
    (*GameSettings::Instance)->SimpleLighting = hasLights ? 0 : 1;
    (*GameSettings::Instance)->ParticleQuality = 2;
    IEntity& weapon = world.AddWeapon({1, 2, 3});
    // The holder comes second and must catch up with a state that began before it.
    weapon.AddComponentOf<TriggerFiringState>();  // the weapon fires before it has a turret
    Ref<FlashLightEffectHolder> holder = GameObject::Create("Part")->AddComponent<FlashLightEffectHolder>();
    holder->Prefab = GameObject::Prefab("Flash", &BuildFlash);
    weapon.AddComponent(holder);
    Ref<ParticleFlashLightEffect> flash = holder->Instance->GetComponent<ParticleFlashLightEffect>();
    EXPECT_EQ(flash->GetTransform()->Parent(), weapon.GetComponentOf<MuzzlePoints>().Current());
    EXPECT_EQ(flash->ExtraParticles[0]->Main.MaxParticles, 500);
    world.Run(0.3f);
    EXPECT_EQ(flash->LightA->Enabled(), hasLights);
    // The particles play in both passes, with or without lights.
    EXPECT_TRUE(flash->Particles->IsPlaying());
    weapon.RemoveComponentOf<TriggerFiringState>();
    world.Run(0.3f);
    EXPECT_FALSE(flash->LightA->Enabled());
    EXPECT_FALSE(flash->Particles->IsPlaying());
  }
}
