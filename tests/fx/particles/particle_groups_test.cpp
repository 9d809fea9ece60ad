/*
 * Checks which component on an entity makes its ParticleGroup play and stop. A selector such as
 * WreckParticles or GhostParticles on the same entity changes the state that the group listens to,
 * and a state can also come from another entity of the same vehicle group.
 */
#include "fx/particles/particle_groups.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/trigger_state.h"
#include "fx/effect_world.h"

using namespace game;
using test::EffectWorld;

TEST(ParticleGroups, PlayWithTheStateOfTheirEntity) {
  EffectWorld world;
  IEntity& weapon = world.AddWeapon();
  Ref<ParticleSystem> fire = GameObject::Create("Fire")->AddComponent<ParticleSystem>();
  Ref<ParticleSystem> smoke = GameObject::Create("Smoke")->AddComponent<ParticleSystem>();
  world.AddBehaviour<ParticleGroup>(weapon).Particles = {fire};
  IEntity& companion = world.Engine().CreateEntity("Companion");
  // Joining the weapon's group is what lets the weapon's DestroyedComponent start the companion's
  // smoke.
  companion.JoinGroup<VehicleGroupComponent>(weapon);
  world.AddBehaviour<WreckParticles>(companion);
  world.AddBehaviour<ParticleGroup>(companion).Particles = {smoke};

  weapon.AddComponentOf<TriggerFiringState>();
  EXPECT_TRUE(fire->IsPlaying());
  // WreckParticles makes the companion ignore firing.
  EXPECT_FALSE(smoke->IsPlaying());
  weapon.RemoveComponentOf<TriggerFiringState>();
  EXPECT_FALSE(fire->IsPlaying());
  weapon.AddComponentOf<PartsShownMarker>();
  weapon.AddComponentOf<DestroyedComponent>();
  EXPECT_TRUE(smoke->IsPlaying());
  EXPECT_FALSE(fire->IsPlaying());
  weapon.RemoveComponentOf<DestroyedComponent>();
  EXPECT_FALSE(smoke->IsPlaying());
}

TEST(ParticleGroups, PlayForAStateThatIsOlderThanTheModel) {
  EffectWorld world;
  for (bool isGhost : {true, false}) {
    IEntity& vehicle = world.AddWeapon();
    // Both states exist before the particles do, so the group gets no later state change to react
    // to and has to start when PartsShownMarker arrives.
    vehicle.AddComponentOf<GhostComponent>();
    vehicle.AddComponentOf<ControlEnabledComponent>();
    Ref<ParticleSystem> particles = GameObject::Create("Particles")->AddComponent<ParticleSystem>();
    world.AddBehaviour<ParticleGroup>(vehicle).Particles = {particles};
    if (isGhost) world.AddBehaviour<GhostParticles>(vehicle);
    vehicle.AddComponentOf<PartsShownMarker>();
    EXPECT_TRUE(particles->IsPlaying()) << isGhost;
    vehicle.RemoveComponentOf<GhostComponent>();
    // Only the ghost state ends. The group with GhostParticles stops, and the other one plays on.
    EXPECT_EQ(particles->IsPlaying(), !isGhost);
  }
}
