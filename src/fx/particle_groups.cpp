#include "fx/particle_groups.h"

#include "battle/vehicle/groups.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/fire_states.h"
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
  return static_cast<std::uint32_t>(static_cast<std::uint64_t>(Random::Value() * 4294967296.0));
}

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
  system->Main.MaxParticles = std::max(limit, system->ParticleCount() + 1);  // it may be more than full already
  system->Emit(params, 1);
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
    Lacks<WreckParticles> NotOfWrecks;
    Lacks<GhostParticles> NotOfGhosts;
    Lacks<ChargedParticles> NotOfCharge;
  };
  template <class State>
  struct ActiveNode : GroupNode {
    Has<State> IsActive;
  };
  template <class State>
  struct StateNode : Node {
    Has<State> IsActive;
  };
  template <class Kind>
  struct KindNode : Node {
    Has<ParticleGroup> Group;
    Has<Kind> IsKind;
  };
  template <class Kind>
  using Groups = Joined<VehicleGroupComponent, NodeList<KindNode<Kind>>>;

  ParticleSwitchSystem() {
    On<&ParticleSwitchSystem::PlayOwn<FiringState>>();
    On<&ParticleSwitchSystem::StopOwn<FiringState>>();
    On<&ParticleSwitchSystem::PlayOwn<TriggerFiringState>>();
    On<&ParticleSwitchSystem::StopOwn<TriggerFiringState>>();
    On<&ParticleSwitchSystem::PlayDriving>();
    On<&ParticleSwitchSystem::StopDriving>();
    On<&ParticleSwitchSystem::PlayKind<DestroyedComponent, WreckParticles>>();
    On<&ParticleSwitchSystem::StopKind<DestroyedComponent, WreckParticles>>();
    On<&ParticleSwitchSystem::PlayKind<GhostComponent, GhostParticles>>();
    On<&ParticleSwitchSystem::StopKind<GhostComponent, GhostParticles>>();
    On<&ParticleSwitchSystem::PlayKind<FireChargedState, ChargedParticles>>();
    On<&ParticleSwitchSystem::StopKind<FireChargedState, ChargedParticles>>();
  }

  template <class State>
  void PlayOwn(ComponentAddedEvent&, ActiveNode<State>& weapon) {
    weapon.Group->PlayAll();
  }
  template <class State>
  void StopOwn(ComponentRemovedEvent&, ActiveNode<State>& weapon) {
    weapon.Group->StopAll();
  }
  void PlayDriving(ComponentAddedEvent&, StateNode<ControlEnabledComponent>&, Self<GroupNode> vehicle) {
    vehicle->Group->PlayAll();
  }
  void StopDriving(ComponentRemovedEvent&, StateNode<ControlEnabledComponent>&, Self<GroupNode> vehicle) {
    vehicle->Group->StopAll();
  }
  template <class State, class Kind>
  void PlayKind(ComponentAddedEvent&, StateNode<State>&, Groups<Kind> groups) {
    for (KindNode<Kind>& node : groups) node.Group->PlayAll();
  }
  template <class State, class Kind>
  void StopKind(ComponentRemovedEvent&, StateNode<State>&, Groups<Kind> groups) {
    for (KindNode<Kind>& node : groups) node.Group->StopAll();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ParticleSwitchSystem);

}  // namespace game
