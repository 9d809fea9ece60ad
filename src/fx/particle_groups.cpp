/*
 * Plays and stops groups of particle systems as weapons and vehicles enter and leave states, and
 * offers helpers to emit single particles. Each state is registered as a pair of handlers, one for
 * its component being added and one for its removal. A plain group follows the states of its own
 * entity; a group with a marker for wrecks, ghosts or charge follows a state found anywhere in its
 * vehicle group.
 */
#include "fx/particle_groups.h"

#include "battle/vehicle/groups.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/fire_states.h"
#include "battle/world/combined_parts.h"
#include "battle/world/trigger_state.h"
#include "framework/system.h"

namespace game {

REGISTER(ParticleEffect);
REGISTER(ParticleGroup);
REGISTER(WreckParticles);
REGISTER(GhostParticles);
REGISTER(ChargedParticles);

void ParticleGroup::PlayAll() {
  for (const Ref<ParticleSystem>& particles : Particles) particles->Play();
}
void ParticleGroup::StopAll() {
  for (const Ref<ParticleSystem>& particles : Particles) particles->Stop();
}

std::uint32_t ParticleEmitUtil::NewSeed() {
  // The value is stretched over the 32-bit range, so 0.5 gives 2147483648. The step through 64
  // bits matters for a value of exactly 1: the product no longer fits 32 bits, and converting it
  // directly would be undefined, while this way it wraps to 0.
  return static_cast<std::uint32_t>(static_cast<std::uint64_t>(Random::Value() * 4294967296.0));
}

// Emits a particle with the start values of an existing one. Rotation and angular velocity keep
// just their Z part, multiplied by Deg2Rad, so 90 becomes about 1.57. The seed is copied too, so
// that choices derived from it come out the same.
void ParticleEmitUtil::EmitParticle(const Ref<ParticleSystem>& system, const Particle& particle) {
  EmitOne(system, {.Position = particle.Position,
                   .Velocity = particle.Velocity,
                   .StartLifetime = particle.StartLifetime,
                   .StartSize = particle.StartSize,
                   .Rotation3D = Vector3(0, 0, particle.Rotation3D.Z * Mathf::Deg2Rad),
                   .AngularVelocity3D = Vector3(0, 0, particle.AngularVelocity3D.Z * Mathf::Deg2Rad),
                   .AxisOfRotation = particle.AxisOfRotation,
                   .StartColor = particle.StartColor,
                   .RandomSeed = particle.RandomSeed});
}

void ParticleEmitUtil::EmitOne(const Ref<ParticleSystem>& system, const EmitParams& params) {
  const int limit = system->Main.MaxParticles;
  // The limit is raised just enough for one more particle: with a limit of 100, a count of 100
  // gives 101, a count of 120 gives 121, and a count of 40 leaves it at 100.
  system->Main.MaxParticles = std::max(limit, system->ParticleCount() + 1);  // it may be more than full already
  system->Emit(params, 1);
  // The old limit is restored, otherwise repeated calls on a full system would raise it step by
  // step.
  system->Main.MaxParticles = limit;
}

void ParticleEmitUtil::EnableEmission(const Ref<ParticleSystem>& system) {
  system->Emission.Enabled = true;
  Debug::Log("Emission on: " + system->Name());
}
void ParticleEmitUtil::EnableEmissionAll(const std::vector<Ref<ParticleSystem>>& systems) {
  for (const Ref<ParticleSystem>& system : systems) EnableEmission(system);
}
void ParticleEmitUtil::DisableEmission(const Ref<ParticleSystem>& system) {
  // This ends the creation of new particles, while those in flight live on.
  system->Emission.Enabled = false;
  Debug::Log("Emission off: " + system->Name());
}
void ParticleEmitUtil::DisableEmissionAll(const std::vector<Ref<ParticleSystem>>& systems) {
  for (const Ref<ParticleSystem>& system : systems) DisableEmission(system);
}

namespace {

/// Starts and stops particles with the state of weapons and vehicles.
class ParticleSwitchSystem : public EntityLookup {
 public:
  struct GroupNode : Node {
    Has<ParticleGroup> Group;
    // The three exclusions keep marked groups out of PlayOwn and StopOwn. Without them a vehicle's
    // wreck particles would also play as soon as it can drive.
    Lacks<WreckParticles> NotOfWrecks;
    Lacks<GhostParticles> NotOfGhosts;
    Lacks<ChargedParticles> NotOfCharge;
  };
  template <class State>
  struct WeaponNode : Node {
    Has<State> IsActive;
  };
  /// A vehicle can have its state before its model has brought the particles.
  template <class State>
  struct VehicleNode : Node {
    Has<State> IsActive;
    Has<PartsShownMarker> IsThere;
  };
  template <class Kind>
  struct KindNode : Node {
    Has<ParticleGroup> Group;
    Has<Kind> IsKind;
  };
  // The state and the particles can be on different entities, such as a charged weapon and another
  // part of its vehicle, so they are joined by the vehicle group.
  template <class Kind>
  using Groups = Joined<VehicleGroupComponent, NodeList<KindNode<Kind>>>;

  ParticleSwitchSystem() {
    SwitchOwn<WeaponNode<FiringState>>();
    SwitchOwn<WeaponNode<TriggerFiringState>>();
    SwitchOwn<VehicleNode<ControlEnabledComponent>>();
    SwitchKind<VehicleNode<DestroyedComponent>, WreckParticles>();
    SwitchKind<VehicleNode<GhostComponent>, GhostParticles>();
    SwitchKind<WeaponNode<FireChargedState>, ChargedParticles>();
  }

  template <class StateNode>
  void PlayOwn(ComponentAddedEvent&, StateNode&, Self<GroupNode> own) {
    own->Group->PlayAll();
  }
  template <class StateNode>
  void StopOwn(ComponentRemovedEvent&, StateNode&, Self<GroupNode> own) {
    own->Group->StopAll();
  }
  template <class StateNode, class Kind>
  void PlayKind(ComponentAddedEvent&, StateNode&, Groups<Kind> groups) {
    // A vehicle may have several groups of a kind, or none, in which case nothing happens.
    for (KindNode<Kind>& node : groups) node.Group->PlayAll();
  }
  template <class StateNode, class Kind>
  void StopKind(ComponentRemovedEvent&, StateNode&, Groups<Kind> groups) {
    for (KindNode<Kind>& node : groups) node.Group->StopAll();
  }

 private:
  template <class StateNode>
  void SwitchOwn() {
    // Both handlers must be registered for the same node type, or the particles would start
    // without being stopped.
    On<&ParticleSwitchSystem::PlayOwn<StateNode>>();
    On<&ParticleSwitchSystem::StopOwn<StateNode>>();
  }
  template <class StateNode, class Kind>
  void SwitchKind() {
    On<&ParticleSwitchSystem::PlayKind<StateNode, Kind>>();
    On<&ParticleSwitchSystem::StopKind<StateNode, Kind>>();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ParticleSwitchSystem);

}  // namespace game
