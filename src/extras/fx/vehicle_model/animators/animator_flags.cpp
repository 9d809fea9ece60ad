/*
 * Mirrors two weapon states, firing and having a target, into bool parameters of the weapon's
 * animator. Both systems work alike: Start gives the driver its animator and then adds a ready
 * component, which the switching nodes require. Gaining the state sets the parameter and losing it
 * resets the parameter. The second system also repeats the setup when the vehicle loses its
 * destroyed state.
 */
#include "extras/fx/vehicle_model/animators/animator_flags.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/targeting/current_target.h"
#include "framework/system.h"
#include "fx/vehicle_model/animators/model_animator.h"
#include "model/groups.h"

namespace game {

REGISTER(AnimatorBoolDriver);
REGISTER(SecondAnimatorBoolDriver);

namespace {

/// Sets a flag in the animators of weapons while they fire.
class BoolDriverSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<AnimatorComponent> Model;
    Has<AnimatorBoolDriver> Driver;
  };
  struct FiringNode : Node {
    Has<AnimatorBoolDriver> Driver;
    // Keeps On and Off from running before Setup, when the driver has no animator to call.
    Has<BoolDriverReady> IsReady;
    Has<FiringState> IsFiring;
  };
  BoolDriverSystem() {
    On<&BoolDriverSystem::Start>();
    On<&BoolDriverSystem::SwitchOn>();
    On<&BoolDriverSystem::SwitchOff>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(node.Model->Animator);
    // Must follow Setup: if the weapon is already firing, this component completes FiringNode, and
    // SwitchOn then uses the animator.
    node.Entity->AddComponentIfAbsent<BoolDriverReady>();
  }
  void SwitchOn(ComponentAddedEvent&, FiringNode& node) { node.Driver->On(); }
  void SwitchOff(ComponentRemovedEvent&, FiringNode& node) { node.Driver->Off(); }
};

/// Sets a flag in the animators of weapons while they have a target.
class SecondBoolDriverSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<AnimatorComponent> Model;
    Has<SecondAnimatorBoolDriver> Driver;
  };
  struct AimingNode : Node {
    Has<SecondAnimatorBoolDriver> Driver;
    Has<SecondBoolDriverReady> IsReady;
    Has<CurrentTarget> Target;
  };
  struct VehicleNode : Node {
    Has<DestroyedComponent> IsDestroyed;
  };
  SecondBoolDriverSystem() {
    On<&SecondBoolDriverSystem::Start>();
    On<&SecondBoolDriverSystem::Rebind>();
    On<&SecondBoolDriverSystem::SwitchOn>();
    On<&SecondBoolDriverSystem::SwitchOff>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(node.Model->Animator);
    node.Entity->AddComponentIfAbsent<SecondBoolDriverReady>();
  }
  // Runs for the weapons in the vehicle's group and takes the animator that the model has now. The
  // ready component stays in place, so it is not added again.
  void Rebind(ComponentRemovedEvent&, VehicleNode&, Each<Joined<VehicleGroupComponent, NewNode>> weapon) {
    weapon->Driver->Setup(weapon->Model->Animator);
  }
  void SwitchOn(ComponentAddedEvent&, AimingNode& node) { node.Driver->On(); }
  void SwitchOff(ComponentRemovedEvent&, AimingNode& node) { node.Driver->Off(); }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, BoolDriverSystem);
INSTALL("EffectsInstaller.Install", 500, SecondBoolDriverSystem);

}  // namespace game
