/*
 * Starts and stops ParticleGroups when components that stand for states are added to or removed
 * from weapons and vehicles. A plain group follows the running states of its own entity. A group
 * marked with WreckParticles, GhostParticles or ChargedParticles ignores those and follows the
 * state of its kind, which can be on another entity of the vehicle. The system stores nothing
 * itself: the handlers that its constructor registers react to events.
 */
#include "fx/particles/particle_groups.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/trigger_state.h"
#include "framework/system.h"
#include "model/groups.h"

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

namespace {

/// Starts and stops particles with the states of weapons and vehicles.
class ParticleSwitchSystem : public EntityLookup {
 public:
  // The three Lacks keep marked groups out of PlayOwn and StopOwn. A new kind needs its own line
  // here, or its groups would also start when their entity fires or can drive.
  struct GroupNode : Node {
    Has<ParticleGroup> Group;
    Lacks<WreckParticles> NotOfWrecks;
    Lacks<GhostParticles> NotOfGhosts;
    Lacks<ChargedParticles> NotOfCharge;
  };
  template <class State>
  struct WeaponNode : Node {
    Has<State> IsActive;
  };
  /// The state can be added before the vehicle's model with its particles exists.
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
  /// A weapon that fires, or a vehicle that can drive.
  using RunningNode =
      AnyOf<WeaponNode<FiringState>, WeaponNode<TriggerFiringState>, VehicleNode<ControlEnabledComponent>>;
  // The groups of one kind that share the vehicle with the state's entity, so that a charge on a
  // weapon reaches particles on other parts.
  template <class Kind>
  using Groups = Joined<VehicleGroupComponent, NodeList<KindNode<Kind>>>;

  ParticleSwitchSystem() {
    On<&ParticleSwitchSystem::PlayOwn>();
    On<&ParticleSwitchSystem::StopOwn>();
    // Ties each kind to its state. The wreck and ghost states are on the vehicle and count only
    // once its parts are shown; the charge is on a weapon and has no such condition.
    SwitchKind<VehicleNode<DestroyedComponent>, WreckParticles>();
    SwitchKind<VehicleNode<GhostComponent>, GhostParticles>();
    SwitchKind<WeaponNode<FireChargedState>, ChargedParticles>();
  }

  void PlayOwn(ComponentAddedEvent&, RunningNode, Self<GroupNode> own) { own->Group->PlayAll(); }
  void StopOwn(ComponentRemovedEvent&, RunningNode, Self<GroupNode> own) { own->Group->StopAll(); }
  template <class StateNode, class Kind>
  void PlayKind(ComponentAddedEvent&, StateNode&, Groups<Kind> groups) {
    for (KindNode<Kind>& node : groups) node.Group->PlayAll();
  }
  /// Plays particles that are added while the state lasts, such as those of a new gun.
  template <class StateNode, class Kind>
  void PlayNew(ComponentAddedEvent&, KindNode<Kind>& node, Joined<VehicleGroupComponent, NodeList<StateNode>> states) {
    // An empty list means that the state isn't active in this vehicle, so the new group is left
    // alone.
    if (!states.empty()) node.Group->PlayAll();
  }
  template <class StateNode, class Kind>
  void StopKind(ComponentRemovedEvent&, StateNode&, Groups<Kind> groups) {
    for (KindNode<Kind>& node : groups) node.Group->StopAll();
  }

 private:
  // One pair of state and kind needs all three handlers: start with the state, start for late
  // groups, and stop with the state.
  template <class StateNode, class Kind>
  void SwitchKind() {
    On<&ParticleSwitchSystem::PlayKind<StateNode, Kind>>();
    On<&ParticleSwitchSystem::PlayNew<StateNode, Kind>>();
    On<&ParticleSwitchSystem::StopKind<StateNode, Kind>>();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ParticleSwitchSystem);

}  // namespace game
