/*
 * Checks particle effects tied to a weapon's shots, its trigger or the state of a vehicle, and two
 * helpers that shorten jets and place wheels. The effect tests put settings or particle groups on
 * an entity, then shoot, schedule an event or add and remove state components. Since adding a
 * component can already start an effect, the order of these calls is part of what is tested. The
 * two helpers are called directly in a bare Runtime.
 */
#include "fx/muzzle_effects.h"

#include <algorithm>

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/combined_parts.h"
#include "battle/world/trigger_state.h"
#include "fx/effect_world.h"
#include "fx/particle_copies.h"
#include "fx/particle_groups.h"
#include "fx/particle_reach.h"
#include "fx/tracks/spinning_wheels.h"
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

TEST(MuzzleEffects, HangAtTheMuzzle) {
  EffectWorld world;
  world.AddMap();
  IEntity& weapon = world.AddWeapon({0, 1, 3});
  world.AddBehaviour<MuzzleEffectSettings>(weapon).Prefab = Flash();
  world.Shoot(weapon);
  Ref<GameObject> flash = Named("Flash (copy)").at(0);
  EXPECT_EQ(flash->GetTransform()->Position(), Vector3(0, 1, 3));
  EXPECT_EQ(flash->GetComponent<Renderer>()->SharedMaterial()->RenderQueue(), 3150);
  world.Run(0.6f);
  // The copy is switched off rather than destroyed, so that it can be used again.
  EXPECT_FALSE(flash->ActiveSelf());
}

TEST(MuzzleEffects, LastWhileTheTriggerIsHeld) {
  EffectWorld world;
  IEntity& weapon = world.AddWeapon({0, 1, 3});
  Ref<MuzzleParticleSettings> settings = GameObject::Create("Part")->AddComponent<MuzzleParticleSettings>();
  settings->Prefab = GameObject::Prefab("Flame", [](GameObject& object) {
    object.AddComponent<ParticleSystem>();
    object.AddComponent<EffectCompanion>()->SetEnabled(false);
  });
  weapon.AddComponent(settings);
  EXPECT_EQ(settings->Particles->GetTransform()->Position(), Vector3(0, 1, 3));
  // Stops the particles first, so that IsPlaying below can only be true because of the trigger
  // state.
  settings->Particles->Stop();
  weapon.AddComponentOf<TriggerFiringState>();
  EXPECT_TRUE(settings->Particles->IsPlaying());
  EXPECT_TRUE(settings->Companion->Enabled());
  weapon.RemoveComponentOf<TriggerFiringState>();
  EXPECT_FALSE(settings->Particles->IsPlaying());
  EXPECT_FALSE(settings->Companion->Enabled());
}

TEST(MuzzleEffects, ShowTheTimeUntilADelayedShot) {
  EffectWorld world;
  world.AddMap();
  world.LevelGround();
  IEntity& weapon = *world.Add({}).Weapon;
  weapon.AddComponentOf<ShotDelay>([](ShotDelay& delay) { delay.Seconds = 0.8f; });
  world.AddBehaviour<MuzzleParticleEffectSettings>(weapon).Prefab = Flash();
  // Matches each entity that belongs to a vehicle group. Counting before and after the event shows
  // that the effect adds one such entity and that it is gone again once the delay of 0.8 s is
  // over.
  struct MemberNode : Node {
    Has<VehicleGroupComponent> Vehicle;
  };
  const std::size_t entities = IEngine::NodesOfType<MemberNode>().size();
  world.Engine().ScheduleEvent(DelayedFireEvent(), weapon);
  Ref<GameObject> flash = Named("Flash (copy)").at(0);
  EXPECT_NEAR(flash->GetComponent<ParticleSystem>()->Main.StartLifetime, 0.8f, 1e-5f);
  EXPECT_EQ(IEngine::NodesOfType<MemberNode>().size(), entities + 1);
  world.Run(0.9f);
  EXPECT_FALSE(flash->ActiveSelf());
  EXPECT_EQ(IEngine::NodesOfType<MemberNode>().size(), entities);
}

TEST(MuzzleEffects, TheFlashOfAGunBurstsOncePerShot) {
  EffectWorld world;
  world.AddMap();
  world.LevelGround();
  IEntity& weapon = *world.Add({}).Weapon;
  for (int shot = 0; shot < 2; ++shot) {  // the second flash comes from the pool
    EmittedParticles().clear();
    world.Shoot(weapon);
    // A full second catches late bursts and lets the flash end before the next shot. If a reused
    // flash kept an extra burst, the second round would count more than 12.
    world.Run(1);
    auto isOfFlash = [](const EmittedParticle& emitted) { return emitted.System->Name().starts_with("MuzzleFlash"); };
    EXPECT_EQ(std::ranges::count_if(EmittedParticles(), isOfFlash), 12) << shot;
  }
}

TEST(ParticleGroups, PlayWithTheStateOfTheirEntity) {
  EffectWorld world;
  IEntity& weapon = world.AddWeapon();
  Ref<ParticleSystem> fire = GameObject::Create("Fire")->AddComponent<ParticleSystem>();
  Ref<ParticleSystem> smoke = GameObject::Create("Smoke")->AddComponent<ParticleSystem>();
  world.AddBehaviour<ParticleGroup>(weapon).Particles = {fire};
  IEntity& companion = world.Engine().CreateEntity("Companion");
  // The companion has no state of its own: its smoke has to follow the DestroyedComponent of the
  // weapon, which it reaches through the group.
  companion.JoinGroup<VehicleGroupComponent>(weapon);
  world.AddBehaviour<WreckParticles>(companion);
  world.AddBehaviour<ParticleGroup>(companion).Particles = {smoke};

  weapon.AddComponentOf<TriggerFiringState>();
  EXPECT_TRUE(fire->IsPlaying());
  EXPECT_FALSE(smoke->IsPlaying());
  weapon.RemoveComponentOf<TriggerFiringState>();
  EXPECT_FALSE(fire->IsPlaying());
  // The marker goes on before the destroyed state. The next test covers the opposite order, with
  // the states there first.
  weapon.AddComponentOf<PartsShownMarker>();
  weapon.AddComponentOf<DestroyedComponent>();
  EXPECT_TRUE(smoke->IsPlaying());
  EXPECT_FALSE(fire->IsPlaying());
  weapon.RemoveComponentOf<DestroyedComponent>();
  EXPECT_FALSE(smoke->IsPlaying());
}

TEST(ParticleGroups, PlayForAStateThatWasThereBeforeTheModel) {
  EffectWorld world;
  // In both rounds the states precede the particles, and adding the marker is the last step before
  // they must play. Once the ghost state goes, the group marked with GhostParticles stops, while
  // the plain one plays on with ControlEnabledComponent still present.
  for (bool isGhost : {true, false}) {
    IEntity& vehicle = world.AddWeapon();
    vehicle.AddComponentOf<GhostComponent>();
    vehicle.AddComponentOf<ControlEnabledComponent>();
    Ref<ParticleSystem> particles = GameObject::Create("Particles")->AddComponent<ParticleSystem>();
    world.AddBehaviour<ParticleGroup>(vehicle).Particles = {particles};
    if (isGhost) world.AddBehaviour<GhostParticles>(vehicle);
    vehicle.AddComponentOf<PartsShownMarker>();
    EXPECT_TRUE(particles->IsPlaying()) << isGhost;
    vehicle.RemoveComponentOf<GhostComponent>();
    EXPECT_EQ(particles->IsPlaying(), !isGhost);
  }
}

TEST(ParticleReachScaler, EndsBeforeWhatStandsInTheWay) {
  Runtime runtime;
  Ref<GameObject> jet = GameObject::Create("Jet", [](GameObject& object) {
    auto system = object.AddComponent<ParticleSystem>();
    system->Main.StartLifetime = 1;
    system->Main.StartSpeed = 7;
    system->Main.StartSize = 1;
    object.AddComponent<ParticleSystemRenderer>()->RenderMode = 1;
    object.GetComponent<ParticleSystemRenderer>()->LengthScale = -2;
    object.AddComponent<ParticleReachScaler>()->Systems = {system};
  });
  auto scaler = jet->GetComponent<ParticleReachScaler>();
  auto system = jet->GetComponent<ParticleSystem>();
  EXPECT_EQ(scaler->ComputeFactors(), std::vector{1.0f});
  auto wall = GameObject::Create("Wall", [](GameObject& object) {
    object.Layer = 23;
    object.AddComponent<BoxCollider>()->Size = {10, 10, 2};
    object.GetTransform()->SetPosition({0, 0, 5});
  });
  // The wall begins at 5 - 1 = 4. The jet reaches 7 * 1 plus half its stretched size of 2, so 8 in
  // all, and the factor is 4 / 8 = 0.5. Speed becomes 3.5, size (1 + 0.5) / 2 = 0.75, alpha 0.5 *
  // 0.5 = 0.25, and the live particle moves from 6 to 3. The second round must start from the
  // original values, or the speed would drop to 1.75.
  for (int i = 0; i < 2; ++i) {  // plays do not add up
    system->Emit({.Position = Vector3(0, 0, 6)}, 1);
    scaler->Play();
    EXPECT_NEAR(system->Main.StartSpeed, 3.5f, 1e-3f);  // 4 m of 7 m and half of the stretched size
    EXPECT_NEAR(system->Main.StartSize, 0.75f, 1e-3f);
    EXPECT_NEAR(system->Main.StartColor.Color.A, 0.25f, 1e-3f);
    std::vector<Particle> particles(1);
    system->GetParticles(particles);
    EXPECT_NEAR(particles[0].Position.Z, 3, 1e-3f);
    // Removes the particle of this round, so that index 0 is the newly emitted one in the next.
    system->Clear();
  }
}

TEST(WheelFollower, StandsInAnotherSpace) {
  Runtime runtime;
  Ref<Transform> track = GameObject::Create("Track")->GetTransform();
  Ref<Transform> bone = GameObject::Create("Rig")->Child("Bone")->GetTransform();
  bone->Parent()->SetPosition({0, 5, 0});
  track->SetPosition({1, 0, 0});
  WheelFollower wheel(bone, nullptr, {0, 0, 2});
  // The given position is in the space of the track, and the wheel's own offset is added: (1, 0,
  // 0) + (0, 1, 0) + (0, 0, 2) = (1, 1, 2). The rig's height of 5 must not show in the result.
  wheel.Place(track, {0, 1, 0});
  EXPECT_EQ(bone->Position(), Vector3(1, 1, 2));
  wheel.Place(bone->Parent(), {0, 1, 0});
  EXPECT_EQ(bone->LocalPosition(), Vector3(0, 1, 2));
  wheel.Rotate(30);
  // Rotate sets the angle rather than adding to it: 30 and then 45 leave 45, not 75.
  wheel.Rotate(45);
  EXPECT_NEAR(Quaternion::Angle(bone->LocalRotation(), Quaternion::Identity), 45, 0.1f);
}
