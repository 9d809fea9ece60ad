/*
 * Checks the effects shown at a weapon's muzzle. A settings component attached to a weapon entity
 * holds a prefab, and a shot, a scheduled delayed shot or the arrival of TriggerFiringState brings
 * the effect to life. The tests then find the copy by its name, read it through the settings, or
 * count the particles it emitted. World.Run lets time pass, so checks before it see a fresh effect
 * and checks after it an expired one.
 */
#include "fx/weapons/muzzle_effects.h"

#include <algorithm>

#include "battle/vehicle/body/combined_parts.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/weapon_settings.h"
#include "fx/effect_world.h"
#include "fx/particles/particle_copies.h"
#include "platform/graphics/light.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/testing.h"

using namespace game;
using test::EffectWorld;
using test::Named;

namespace {

const std::string MuzzleShader = Shader::Define({.Name = "MuzzleTest"});

Ref<GameObject> Flash() {
  return GameObject::Prefab("Flash", [](GameObject& object) {
    object.AddComponent<ParticleSystem>();
    object.AddComponent<ParticleSystemRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(MuzzleShader)));
  });
}

}  // namespace

TEST(MuzzleEffects, AreAttachedToTheMuzzle) {
  EffectWorld world;
  world.AddMap();
  IEntity& weapon = world.AddWeapon({0, 1, 3});
  world.AddBehaviour<MuzzleEffectSettings>(weapon).Prefab = Flash();
  world.Shoot(weapon);
  Ref<GameObject> flash = Named("Flash (copy)").at(0);
  EXPECT_EQ(flash->GetTransform()->Position(), Vector3(0, 1, 3));
  EXPECT_EQ(flash->GetComponent<Renderer>()->SharedMaterial()->RenderQueue(), 3150);
  world.Run(0.6f);
  EXPECT_FALSE(flash->ActiveSelf());
}

TEST(MuzzleEffects, LastWhileTheTriggerIsHeld) {
  EffectWorld world;
  IEntity& weapon = world.AddWeapon({0, 1, 3});
  Ref<MuzzleParticleSettings> settings = GameObject::Create("Part")->AddComponent<MuzzleParticleSettings>();
  settings->Prefab = GameObject::Prefab("Flame", [](GameObject& object) {
    object.AddComponent<ParticleSystem>();
    // The light starts disabled, so finding it enabled later proves that the trigger state
    // switched it on.
    object.AddComponent<Light>()->SetEnabled(false);
  });
  weapon.AddComponent(settings);
  EXPECT_EQ(settings->Particles->GetTransform()->Position(), Vector3(0, 1, 3));
  // Stopped by hand first, so that playing afterwards can only come from adding
  // TriggerFiringState.
  settings->Particles->Stop();
  weapon.AddComponentOf<TriggerFiringState>();
  EXPECT_TRUE(settings->Particles->IsPlaying());
  EXPECT_TRUE(settings->Companion->Enabled());
  weapon.RemoveComponentOf<TriggerFiringState>();
  EXPECT_FALSE(settings->Particles->IsPlaying());
  EXPECT_FALSE(settings->Companion->Enabled());
}

TEST(MuzzleEffects, LastUntilADelayedShot) {
  EffectWorld world;
  world.AddMap();
  world.LevelGround();
  IEntity& weapon = *world.Add({}).Weapon;
  weapon.AddComponentOf<ShotDelay>([](ShotDelay& delay) { delay.Seconds = 0.8f; });
  world.AddBehaviour<MuzzleParticleEffectSettings>(weapon).Prefab = Flash();
  struct MemberNode : Node {
    Has<VehicleGroupComponent> Vehicle;
  };
  // The tank's own entities may match this node already, so the test compares with this count: one
  // more while the effect lasts, the same again once it has ended.
  const std::size_t entities = IEngine::NodesOfType<MemberNode>().size();
  world.Engine().ScheduleEvent(DelayedFireEvent(), weapon);
  Ref<GameObject> flash = Named("Flash (copy)").at(0);
  // The flash lives as long as the shot is delayed, 0.8 s, so Run(0.9f) takes it past its end.
  EXPECT_NEAR(flash->GetComponent<ParticleSystem>()->Main.StartLifetime, 0.8f, 1e-5f);
  EXPECT_EQ(IEngine::NodesOfType<MemberNode>().size(), entities + 1);
  world.Run(0.9f);
  EXPECT_FALSE(flash->ActiveSelf());
  EXPECT_EQ(IEngine::NodesOfType<MemberNode>().size(), entities);
}

TEST(MuzzleEffects, MuzzleFlashPlaysOncePerShot) {
  EffectWorld world;
  world.AddMap();
  world.LevelGround();
  IEntity& weapon = *world.Add({}).Weapon;
  for (int shot = 0; shot < 2; ++shot) {  // the second flash comes from the pool
    // Without this the second round would count the first shot's 12 particles too.
    EmittedParticles().clear();
    world.Shoot(weapon);
    world.Run(1);
    auto isOfFlash = [](const EmittedParticle& emitted) { return emitted.System->Name().starts_with("MuzzleFlash"); };
    EXPECT_EQ(std::ranges::count_if(EmittedParticles(), isOfFlash), 12) << shot;
  }
}
