/*
 * Turns a held trigger or a key press into activation events for modules, and later restarts the
 * object that a module has spawned. ActivationSignal is scheduled on two paths: when a module of
 * the player's enabled vehicle gains TriggerFiringState, and when the Blast action is triggered.
 * The key path also schedules DelayedActionSignal, which comes back to RestartObject once the
 * module's delay has passed.
 */
#include "battle/weapons/firing/module_activation.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/trigger_state.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(ActivationDelay);

namespace {

struct OwnVehicleNode : Node {
  Has<DriveInputComponent> Driver;
  Has<ControlEnabledComponent> IsEnabled;
};

/// Activates modules.
class ActivationSystem : public EntityLookup {
 public:
  struct ModuleNode : Node {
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

  void Activate(ComponentAddedEvent&, StartedNode& module, Joined<VehicleGroupComponent, OwnVehicleNode> vehicle) {
    ScheduleEventOfTypeOnNode<ActivationSignal>(module);
    ActivationPairSignal signal;
    NewEvent(signal).AttachNode(module).AttachNode(*vehicle).Schedule();
  }

  // Runs once per module of the vehicle, so one key press activates each module that has an
  // ActivationDelay.
  void ActivateOnAction(FrameEvent&, OwnVehicleNode& vehicle, Each<Joined<VehicleGroupComponent, ModuleNode>> module) {
    if (!Input->IsActionTriggered(ModuleActions::Blast)) return;
    ScheduleEventOfTypeOnNode<ActivationSignal>(*module);
    ActionPairSignal signal;
    NewEvent(signal).AttachNode(vehicle).AttachNode(*module).Schedule();
    // Has to come before the delay is used as a time below, which it keeps within 0 to 60 seconds.
    MendNumber("the delay of a module", module->Settings->Delay, 0, 60, 0);
    NewEventOfType<DelayedActionSignal>().AttachNode(vehicle).AttachNode(*module).ScheduleDelayed(
        module->Settings->Delay);
  }

  /// Restarts the behaviours of the module's object, unless the module has destroyed itself, as a mine does.
  void RestartObject(DelayedActionSignal&, ObjectNode& module) {
    const Ref<GameObject>& object = module.Spawned->Root;
    if (!object || module.Entity->HasComponentOf<DestroyedComponent>()) return;
    // Both calls are needed, because activating an object that is already active changes nothing.
    object->SetActive(false);
    object->SetActive(true);
  }

  static inline Injected<IInputService> Input;
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, ActivationSystem);

}  // namespace game
