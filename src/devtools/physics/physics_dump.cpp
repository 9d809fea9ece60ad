/*
 * Writes the physical state of vehicles to the log at the moments when a fall through the map
 * would show. Placing an own vehicle logs its state at once and schedules a second look at the
 * distance from the target. Separately, a check in every frame reports fast falls, and a blocked
 * spawn area logs the positions of the vehicles involved. FallReportedMarker links two of these
 * paths: the fall check sets it and the next placement removes it. Most reports share the text
 * that Describe builds.
 */
#include "devtools/physics/physics_dump.h"

#include <algorithm>

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/spawn_area.h"
#include "platform/physics/layers.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

namespace game {
namespace {

// These are layer numbers, to be compared with an object's Layer. The raycast below takes a mask
// from LayerMasks instead.
constexpr int VehicleLayer = ObjectLayers::Vehicles, GroundLayer = ObjectLayers::Ground;

std::string LayerNameOf(const Component& component) { return LayerMask::LayerToName(component.GetGameObject()->Layer); }

std::string DescribeConstraints(int constraints) { return constraints == 0 ? "None" : ToText(constraints); }

// Puts together what decides whether physics moves the body at all: a kinematic, sleeping or
// inactive body does not fall, whatever is below it.
std::string DescribeBody(const Rigidbody& body) {
  return FormatText(
      "body: position={0:F2} velocity={1:F2} kinematic={2} collisions={3} sleeping={4} active={5} layer={6} "
      "constraints={7}",
      body.Position(), body.Velocity(), body.IsKinematic, body.DetectCollisions, body.IsSleeping(),
      body.GetGameObject()->ActiveInHierarchy(), LayerNameOf(body), DescribeConstraints(body.Constraints));
}

}  // namespace

PhysicsDump::PhysicsDump() {
  On<&PhysicsDump::OnFallCheck>();
  On<&PhysicsDump::OnStateReport>();
  On<&PhysicsDump::OnDelayedCheck>();
  On<&PhysicsDump::OnPositionCheck>();
  On<&PhysicsDump::OnBodyPair>();
}

void PhysicsDump::OnFallCheck(FrameEvent&, UnreportedNode& vehicle) {
  const Ref<Rigidbody>& body = vehicle.Body->Rigidbody;
  // Height grows upwards, so falling is a negative speed: -31 is reported, -30 is not. The body is
  // tested first, because Describe reads it without a test.
  if (!body || !(body->Velocity().Y < -FallSpeed)) return;
  // With the marker the vehicle no longer fits UnreportedNode, so one fall gives one warning
  // instead of one in every frame.
  vehicle.Entity->AddComponentOf<FallReportedMarker>();
  Debug::LogWarning(FormatText("Falling: vehicle {0}\n{1}", vehicle.Entity->Id(), Describe(vehicle)));
}

void PhysicsDump::OnStateReport(MovementSnappedEvent&, OwnNode& vehicle, Self<Optional<SpawnNode>> spawn) {
  // Makes the vehicle fit UnreportedNode again, so that a fall after this placement is reported
  // too.
  vehicle.Entity->RemoveComponentIfPresent<FallReportedMarker>();
  const std::string place = spawn ? spawn->Spawn->State.Position.ToText() : "no place";
  Debug::Log(FormatText("Placed: vehicle {0} at {1}\n{2}", vehicle.Entity->Id(), place, Describe(vehicle)));
}

void PhysicsDump::OnDelayedCheck(MovementSnappedEvent&, OwnSpawnNode& vehicle) {
  auto check = std::make_shared<PositionCheckEvent>();
  // The target travels in the event, so the later check measures against the place of this
  // placement even if the spawn component has changed by then.
  check->Target = vehicle.Spawn->State.Position;
  NewEvent(check).AttachNode(vehicle).ScheduleDelayed(CheckDelay);
}

void PhysicsDump::OnPositionCheck(PositionCheckEvent& event, VehicleNode& vehicle) {
  if (!vehicle.Body->Rigidbody) return;  // the map was unloaded meanwhile
  const float distance = Vector3::Distance(vehicle.Body->Rigidbody->Position(), event.Target);
  // The time in the text is the planned delay, not a measured one. A distance near zero means that
  // the vehicle stayed where it was put.
  Debug::Log(FormatText("Checked: vehicle {0}, {1} s after it was placed at {2:F2}, is {3:F2} m away from there\n{4}",
                        vehicle.Entity->Id(), CheckDelay, event.Target, distance, Describe(vehicle)));
}

// BlockedNode requires DriveInputComponent and OtherNode excludes it, so a vehicle is never paired
// with itself.
void PhysicsDump::OnBodyPair(ComponentAddedEvent&, BlockedNode& own, Each<All<OtherNode>> other) {
  Debug::Log(FormatText("Blocked: vehicle {0} and vehicle {1}, place={2:F2} own={3:F2} other={4:F2}", own.Entity->Id(),
                        other->Entity->Id(), own.Spawn->State.Position, own.Body->Rigidbody->Position(),
                        other->Body->Rigidbody->Position()));
}

// The vehicle's Rigidbody must exist, as it is dereferenced at once. Missing colliders are fine:
// DescribeCollider writes "none" for them.
std::string PhysicsDump::Describe(const VehicleNode& vehicle) {
  const Rigidbody& body = *vehicle.Body->Rigidbody;
  std::string text = FormatText("state: {0}\n{1}\nground: {2}\npasses through the ground: {3}",
                                DescribeMarkers(*vehicle.Entity), DescribeBody(body), DescribeGround(body.Position()),
                                Physics::GetIgnoreLayerCollision(VehicleLayer, GroundLayer));
  for (const Ref<Collider>& part : vehicle.Colliders->GroupParts) text += "\nground part: " + DescribeCollider(part);
  text += "\nmain part: " + DescribeCollider(vehicle.Colliders->MainPartCollider);
  return text + "\nbounds: " + DescribeCollider(vehicle.Colliders->BoundsCollider);
}

std::string PhysicsDump::DescribeCollider(const Ref<Collider>& collider) {
  if (!collider) return "none";
  return FormatText("{0} {1} enabled={2} active={3} trigger={4} layer={5} position={6:F2}", collider->Name(),
                    ClassOf(*collider).Name, static_cast<bool>(collider->Enabled),
                    collider->GetGameObject()->ActiveInHierarchy(), static_cast<bool>(collider->IsTrigger),
                    LayerNameOf(*collider), collider->GetTransform()->Position());
}

std::string PhysicsDump::DescribeGround(const Vector3& position) {
  RaycastHit hit;
  // The ray ignores the vehicle's own height and runs from 1000 down to -1000. So it finds the
  // ground even above a vehicle that has already fallen through: at a height of -40 over ground at
  // 12, the text still says 12.00.
  if (Physics::Raycast({position.X, 1000, position.Z}, Vector3::Down, hit, 2000, LayerMasks::Ground)) {
    return FormatText("height {0:F2} on {1} ({2})", hit.Point.Y, hit.Collider->Name(), LayerNameOf(*hit.Collider));
  }
  const auto isGround = [](const Ref<Collider>& collider) { return collider->GetGameObject()->Layer == GroundLayer; };
  // The count tells two cases apart: 0 means that no ground collider was found in the scene, a
  // larger number that the vehicle is beside the ground. The search through all colliders runs
  // only if the ray hits nothing.
  return FormatText("none here ({0} colliders elsewhere)",
                    std::ranges::count_if(Object::FindObjectsOfType<Collider>(), isGround));
}

std::string PhysicsDump::DescribeMarkers(const IEntity& entity) {
  std::string names;
  for (const ClassInfo* type :
       {&ClassOf<DriveInputComponent>(), &ClassOf<ControlEnabledComponent>(), &ClassOf<GhostComponent>(),
        &ClassOf<DestroyedComponent>(), &ClassOf<CollidableVehicleComponent>(), &ClassOf<CombinedPartsComponent>(),
        &ClassOf<PartsShownMarker>(), &ClassOf<PartsHiddenMarker>(), &ClassOf<SpawnAreaBlocked>()}) {
    // Shortens the names for the log: GhostComponent becomes Ghost, while PartsShownMarker stays
    // whole.
    if (entity.HasComponent(*type)) names += (names.empty() ? "" : ", ") + ReplaceAll(type->Name, "Component", "");
  }
  return names.empty() ? "none" : names;
}

INSTALL("ExtensionInstaller.Install", 500, PhysicsDump);

}  // namespace game
