/*
 * Sets off abilities that carry an ActivationDelay, either because their firing state arrived or
 * because the player pressed the blast action. Both ways send an ActivationSignal to the ability
 * and a second signal to the ability together with its vehicle. The action also schedules a
 * delayed signal, which restarts the spawned object.
 */
#include "battle/world/objects/ability_activation.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/world/objects/prefab_instance.h"
#include "framework/system.h"
#include "model/groups.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(ActivationDelay);

namespace {

struct OwnVehicleNode : Node {
  Has<DriveInputComponent> Driver;
  Has<ControlEnabledComponent> IsEnabled;
};

/// Sets abilities off.
class ActivationSystem : public EntityLookup {
 public:
  struct AbilityNode : Node {
    Has<ActivationDelay> Settings;
  };
  struct StartedNode : Node {
    Has<ActivationDelay> Settings;
    Has<TriggerFiringState> IsHeld;
  };
  struct ObjectNode : Node {
    Has<ActivationDelay> Settings;
    Has<SpawnedRootComponent> Spawned;
  };

  ActivationSystem() {
    On<&ActivationSystem::Activate>();
    On<&ActivationSystem::ActivateOnAction>();
    On<&ActivationSystem::RestartObject>();
  }

  void Activate(ComponentAddedEvent&, StartedNode& ability, Joined<VehicleGroupComponent, OwnVehicleNode> vehicle) {
    ScheduleEventOfTypeOnNode<ActivationSignal>(ability);
    ActivationPairSignal signal;
    NewEvent(signal).AttachNode(ability).AttachNode(*vehicle).Schedule();
  }

  // Runs once per ability in the group of the player's vehicle, so one press sets off all of them,
  // each with its own delay.
  void ActivateOnAction(FrameEvent&, OwnVehicleNode& vehicle,
                        Each<Joined<VehicleGroupComponent, AbilityNode>> ability) {
    if (!Input->IsActionTriggered(AbilityActions::Blast)) return;
    ScheduleEventOfTypeOnNode<ActivationSignal>(*ability);
    ActionPairSignal signal;
    NewEvent(signal).AttachNode(vehicle).AttachNode(*ability).Schedule();
    // Has to come before the scheduling below, which reads the same field.
    MendNumber("the delay of an ability", ability->Settings->Delay, 0, 60, 0);
    NewEventOfType<DelayedActionSignal>().AttachNode(vehicle).AttachNode(*ability).ScheduleDelayed(
        ability->Settings->Delay);
  }

  /// Its behaviours begin anew.
  void RestartObject(DelayedActionSignal&, ObjectNode& ability) {
    // Switching off first is what makes OnEnable run again. A TimedDeactivation on the object, for
    // example, then starts its countdown from the beginning.
    ability.Spawned->Root->SetActive(false);
    ability.Spawned->Root->SetActive(true);
  }

  static inline Injected<IInputService> Input;
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, ActivationSystem);

}  // namespace game
