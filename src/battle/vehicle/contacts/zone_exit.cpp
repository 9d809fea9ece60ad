/*
 * Makes the bounds of a ghost vehicle detect zones, and reports when the player's ghost is free of
 * them. A counter on the object of the bounds counts fixed steps and lowers its `Clear` flag on a
 * touch. After four steps the system reads and resets the counter, and schedules a ZoneExitEvent
 * if the flag is still up. When the ghost state ends, the counter and the kinematic body are
 * destroyed and the bounds stop being a trigger.
 */
#include "battle/vehicle/contacts/zone_exit.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "platform/physics/rigidbody.h"
#include "services/math/game_layers.h"
#include "ui/building/component_util.h"

namespace game {

REGISTER(ZoneExitEvent);

void ZoneContactCounter::FixedUpdate() {
  // Each count starts out clear; a touch during the count can only lower the flag.
  if (Count == 0) Clear = true;
  ++Count;
}

void ZoneContactCounter::Touch(const Ref<Collider>& other) {
  if (other && other->GetGameObject()->Layer == ObjectLayers::Zones) Clear = false;
}

namespace {

/// Turns the bounds of a ghost into a trigger, and reports when the player's ghost has left the zones of all other
/// vehicles.
class BodyColliderSystem : public EntityLookup {
 public:
  struct GhostNode : Node {
    Has<BodyCollidersComponent> Colliders;
    Has<PartsShownMarker> IsThere;
    Has<GhostComponent> Ghost;
  };
  using GhostEndNode = NodeWith<GhostComponent>;
  struct TriggerNode : Node {
    Has<TriggerBodyComponent> Trigger;
    Has<BodyCollidersComponent> Colliders;
  };
  struct OwnTriggerNode : Node {
    Has<TriggerBodyComponent> Trigger;
    Has<DriveInputComponent> Driver;
  };
  struct RevisionNode : Node {
    Has<MovementRevisionComponent> Revision;
  };

  BodyColliderSystem() {
    On<&BodyColliderSystem::MakeTrigger>();
    On<&BodyColliderSystem::UndoTrigger>();
    On<&BodyColliderSystem::CheckZoneExit>();
  }

  void MakeTrigger(ComponentAddedEvent&, GhostNode& vehicle) {
    // Prevents a second counter on the object: UndoTrigger destroys just the one that the
    // component refers to.
    if (vehicle.Entity->HasComponentOf<TriggerBodyComponent>()) return;
    const Ref<BoxCollider>& bounds = vehicle.Colliders->BoundsCollider;
    Ref<GameObject> object = bounds->GetGameObject();
    auto trigger = std::make_shared<TriggerBodyComponent>();
    trigger->Counter = object->AddComponent<ZoneContactCounter>();
    // Kinematic, so that gravity and forces do not move the bounds.
    ComponentUtil::GetOrAdd<Rigidbody>(object)->IsKinematic = true;
    bounds->Enabled = true;
    bounds->IsTrigger = true;
    vehicle.Entity->AddComponent(trigger);
  }

  void UndoTrigger(ComponentRemovedEvent&, GhostEndNode& vehicle, Self<TriggerNode> trigger) {
    const Ref<BoxCollider>& bounds = trigger->Colliders->BoundsCollider;
    // Fetched before the component that holds it is removed.
    Ref<ZoneContactCounter> counter = trigger->Trigger->Counter;
    vehicle.Entity->RemoveComponentOf<TriggerBodyComponent>();
    if (!bounds) return;
    // Destroyed at once, not at the end of the frame, so that CheckZoneExit can notice it right
    // after its event.
    Object::DestroyImmediate(counter);
    Object::DestroyImmediate(bounds->GetComponent<Rigidbody>());
    bounds->IsTrigger = false;
    // On the layer of ghosts, the solid bounds would collide with zones.
    bounds->GetGameObject()->Layer = ObjectLayers::Unseen;
  }

  /// Checks the counter after every fourth step, then resets it.
  void CheckZoneExit(FixedUpdateEvent&, OwnTriggerNode& vehicle, Self<RevisionNode> revision) {
    Ref<ZoneContactCounter>& counter = vehicle.Trigger->Counter;
    if (!counter || counter->Count < Threshold) return;
    std::int64_t value = revision->Revision->Revision;
    // Reports a revision once at most. LastReported starts at -1, so revision 0 can be reported
    // too; after that the number has to rise.
    if (vehicle.Trigger->LastReported < value && counter->Clear) {
      vehicle.Trigger->LastReported = value;
      ZoneExitEvent left;
      left.Value = value;
      ScheduleEventOnNode(left, vehicle);
    }
    if (!counter) return;  // null if the event has made the vehicle solid
    // Also reset after a count with a touch, so the next four steps are judged afresh.
    counter->Count = 0;
    counter->Clear = true;
  }

 private:
  const int Threshold = 4;
};

}  // namespace

INSTALL("BattleInstaller.Install", 23, BodyColliderSystem);

}  // namespace game
