/*
 * Checks periodically whether the player's own vehicle stands upright, and records since when it
 * has not. The checks start when the vehicle has its parts, its driver and its body, and
 * `UprightCheckTask` holds the scheduled event. Removing that component ends the checks.
 */
#include "battle/vehicle/driving/upright_check.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/engine/event_scheduler.h"
#include "framework/system.h"

namespace game {

namespace {

// The Y of the up vector is the cosine of the tilt, so a vehicle counts as upright up to about 72
// degrees.
constexpr float UprightThreshold = 0.3f;  // the smallest Y of the up vector of an upright vehicle

struct UprightCheckEvent : EcsEvent {};
struct UprightCheckTask : PlainComponent {
  ScheduledEvent Check;
};

class UprightCheckSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<DriveInputComponent> Driver;
    Has<BodyObjectComponent> Body;
  };
  struct CheckedNode : Node {
    Has<UprightState> State;
    Has<BodyObjectComponent> Body;
  };
  struct TaskNode : Node {
    Has<UprightCheckTask> Task;
  };
  UprightCheckSystem() {
    On<&UprightCheckSystem::StartChecks>();
    On<&UprightCheckSystem::EndChecks>();
    On<&UprightCheckSystem::Check>();
  }

  void StartChecks(ComponentAddedEvent&, VehicleNode& vehicle) {
    // The node can match again later. A second periodic event would then run beside the first, and
    // the task could cancel only one of them.
    if (vehicle.Entity->HasComponentOf<UprightCheckTask>()) return;
    vehicle.Entity->AddComponentIfAbsent<UprightState>();
    ScheduledEvent check = NewEventOfType<UprightCheckEvent>().AttachNode(vehicle).SchedulePeriodic(1);
    vehicle.Entity->AddComponentOf<UprightCheckTask>([&](auto& task) { task.Check = check; });
  }
  void EndChecks(ComponentRemovedEvent&, TaskNode& vehicle) { vehicle.Task->Check.Task().Cancel(); }

  void Check(UprightCheckEvent&, CheckedNode& vehicle) {
    vehicle.State->Upright = vehicle.Body->GameObject->GetTransform()->Up().Y >= UprightThreshold;
    if (vehicle.State->Upright) {
      vehicle.Entity->RemoveComponentIfPresent<TiltedSince>();
    } else if (!vehicle.Entity->HasComponentOf<TiltedSince>()) {
      // Added only if absent, so the time stays that of the first check that found the vehicle
      // tilted.
      vehicle.Entity->AddComponentOf<TiltedSince>([](auto& tilted) { tilted.Time = GameTime::Now(); });
    }
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, UprightCheckSystem);

}  // namespace game
