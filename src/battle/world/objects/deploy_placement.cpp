/*
 * Finds the ground where a vehicle can place an object, and decides in each frame which modules
 * its driver can use. The search casts rays down from a point ahead, corrects the result with rays
 * at both sides, and repeats this from higher up. HasGroundAhead and ComputePose share that
 * search, so availability and the final pose agree for the same transform. The system writes the
 * outcome as one of two markers, and the handlers for firing and progress read the marker. When
 * the player loses control of the vehicle, two removal handlers settle what the frame handlers can
 * no longer reach.
 */
#include "battle/world/objects/deploy_placement.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"
#include "services/scene/entity_extensions.h"

namespace game {

REGISTER(NeedsGroundAhead);
REGISTER(NeedsCharge);
REGISTER(NeedsChargeOrReserve);
REGISTER(NeedsChargesOrObjects);
REGISTER(DeployProgress);

static bool CastDown(const Vector3& from, RaycastHit& hit) {
  return Physics::Raycast(from, Vector3::Down, hit, DeployPlacement::ProbeDepth, LayerMasks::Ground);
}

Vector3 DeployPlacement::ProbePoint(const Transform& vehicle) {
  return vehicle.Position() + vehicle.TransformDirection(Vector3::Forward) * ProbeDistance;
}

// Returns whether ground was found. The content of the result means nothing when it returns false,
// so callers have to check.
bool DeployPlacement::FindGroundAhead(const Transform& vehicle, RaycastHit& result) {
  Vector3 origin = ProbePoint(vehicle);
  RaycastHit hit, refined;
  bool found = CastDown(origin, hit);
  if (!found) {  // the vehicle points up or down: tries the horizontal direction
    Vector3 forward = vehicle.TransformDirection(Vector3::Forward);
    // The flattened direction is not lengthened again, so a steep vehicle probes closer to itself.
    // With the nose 30 degrees up at height 0, the first ray starts at 3.65 and ends at 0.65,
    // above level ground at 0. The second starts about 6.3 metres ahead at height 0 and reaches
    // down to -3.
    origin = vehicle.Position() + Vector3(forward.X, 0, forward.Z) * ProbeDistance;
    found = CastDown(origin, hit);
  }
  found = RefineWithSideRays(found, hit, origin, refined);
  return CompareWithRaisedProbe(vehicle, found, refined, result);
}

/// Ignores bumps and gaps that are narrower than the placed object.
bool DeployPlacement::RefineWithSideRays(bool found, const RaycastHit& hit, const Vector3& origin, RaycastHit& result) {
  // The two side rays are 5 metres apart, on the world's X axis.
  constexpr Vector3 side{2.5f, 0, 0};
  result = hit;
  RaycastHit left, right;
  bool hasLeft = CastDown(origin - side, left), hasRight = CastDown(origin + side, right);
  // Both sides are needed to judge the middle. At an edge, where one of them finds nothing, the
  // middle ray's own answer stands.
  if (!hasLeft || !hasRight) return found;
  float leftHeight = left.Point.Y, rightHeight = right.Point.Y;
  // A gap in the middle is bridged: the point is above or below the origin at the left height, and
  // the other hit data, such as the normal, come from the left ray.
  if (!found) {
    result = left;
    result.Point = {origin.X, leftHeight, origin.Z};
  } else if (hit.Point.Y != leftHeight && hit.Point.Y != rightHeight && leftHeight == rightHeight) {
    result.Point.Y = leftHeight;
  }
  return true;
}

/// Searches again from a higher point, to find ground that is higher than the vehicle.
bool DeployPlacement::CompareWithRaisedProbe(const Transform& vehicle, bool found, const RaycastHit& hit,
                                             RaycastHit& result) {
  // The raised ray ends at the height of the probe point, where the ordinary ray begins. Together
  // they cover 3 metres above and 3 metres below it.
  Vector3 origin = ProbePoint(vehicle) + Vector3::Up * ProbeDepth;
  RaycastHit raised, refined;
  bool foundRaised = CastDown(origin, raised);
  foundRaised = RefineWithSideRays(foundRaised, raised, origin, refined);
  // The hit nearer to the raised origin is the higher ground, and it wins. With the probe at
  // height 0 and the origin at 3, ground at -0.5 is 3.5 away and a ledge at 1 is 2 away, so the
  // ledge is taken.
  bool isNearer = Vector3::Distance(hit.Point, origin) < Vector3::Distance(refined.Point, origin);
  result = found && (!foundRaised || isNearer) ? hit : refined;
  return found || foundRaised;
}

bool DeployPlacement::HasGroundAhead(const Transform& vehicle) {
  RaycastHit hit;
  return FindGroundAhead(vehicle, hit);
}

std::shared_ptr<PlacementPoseComponent> DeployPlacement::ComputePose(const Transform& vehicle) {
  auto placement = std::make_shared<PlacementPoseComponent>();
  // Only the yaw of the vehicle is used. Its own pitch and roll must not tilt the object, because
  // the tilt comes from the ground.
  Quaternion heading = Quaternion::Euler(0, vehicle.EulerAngles().Y, 0);
  RaycastHit ground;
  if (FindGroundAhead(vehicle, ground)) {
    placement->Pose.Position = ground.Point;
    // The right factor acts first: the object is turned to the heading, and then its up axis is
    // tilted onto the ground's normal.
    placement->Pose.Orientation = Quaternion::FromToRotation(Vector3::Up, ground.Normal) * heading;
  } else {
    placement->Pose.Position = ProbePoint(vehicle);
    placement->Pose.Orientation = heading;
  }
  return placement;
}

// Both markers are in one group, because a module has one or the other. Adding them outside these
// functions would go round that rule.
static const EntityExtensions::Group& Availability() {
  static const EntityExtensions::Group markers{&ClassOf<AvailableMarker>(), &ClassOf<UnavailableMarker>()};
  return markers;
}
void DeployPlacement::MarkAvailable(IEntity& entity) {
  EntityExtensions::AddComponentOfType<AvailableMarker>(entity, Availability());
}
void DeployPlacement::MarkUnavailable(IEntity& entity) {
  EntityExtensions::AddComponentOfType<UnavailableMarker>(entity, Availability());
}

namespace {

/// Checks in every frame which modules the player can use.
class DeployAvailabilitySystem : public EntityLookup {
 public:
  struct DriverNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct OwnVehicleNode : DriverNode {
    Has<ControlEnabledComponent> IsEnabled;
    Has<SceneObjectComponent> Model;
  };
  struct GroundNode : Node {
    Has<NeedsGroundAhead> Needs;
  };
  struct ChargeNode : Node {
    Has<NeedsCharge> Needs;
    Has<WeaponCharge> Charge;
  };
  struct ReserveNode : Node {
    Has<NeedsChargeOrReserve> Needs;
    Has<WeaponCharge> Charge;
  };
  struct ObjectsNode : Node {
    Has<NeedsChargesOrObjects> Needs;
  };
  struct ProgressNode : Node {
    Has<DeployProgress> Progress;
  };
  struct AvailableNode : Node {
    Has<AvailableMarker> IsAvailable;
    Has<DeployProgress> Progress;
  };
  struct HeldNode : Node {
    Has<DeployProgress> Progress;
    Has<TriggerFiringState> IsHeld;
  };
  struct ModuleNode : Node {
    Has<AvailableMarker> IsAvailable;
  };
  template <class N>
  using EachOf = Each<Joined<VehicleGroupComponent, N>>;

  DeployAvailabilitySystem() {
    On<&DeployAvailabilitySystem::CheckGroundAhead>();
    On<&DeployAvailabilitySystem::CheckValueAbove>();
    On<&DeployAvailabilitySystem::CheckValueOrReserve>();
    On<&DeployAvailabilitySystem::CheckChargesOrCount>();
    On<&DeployAvailabilitySystem::ResetUnlessMarked>();
    On<&DeployAvailabilitySystem::ActOnHeldAction>();
    On<&DeployAvailabilitySystem::LetGo>();
    On<&DeployAvailabilitySystem::LetGoWithVehicle>();
    On<&DeployAvailabilitySystem::EndAvailability>();
  }

  void CheckGroundAhead(FrameEvent&, OwnVehicleNode& vehicle, EachOf<GroundNode> module) {
    bool hasGround = DeployPlacement::HasGroundAhead(*vehicle.Model->GameObject->GetTransform());
    (hasGround ? DeployPlacement::MarkAvailable : DeployPlacement::MarkUnavailable)(*module->Entity);
  }
  void CheckValueAbove(FrameEvent&, OwnVehicleNode&, EachOf<ChargeNode> module) {
    if (AvailableIfGreater(module->Needs->Threshold, module->Charge->Value, *module->Entity)) {
      DeployPlacement::MarkUnavailable(*module->Entity);
    }
  }
  // The reserve is examined only if the charge is too low, and the module becomes unavailable when
  // both fail. With a threshold of 10, a charge of 4 and a reserve of 1, it is available.
  void CheckValueOrReserve(FrameEvent&, OwnVehicleNode&, EachOf<ReserveNode> module) {
    const NeedsChargeOrReserve& needs = *module->Needs;
    if (AvailableIfGreater(needs.Threshold, module->Charge->Value, *module->Entity) &&
        AvailableIfPositive(needs.Reserve, *module->Entity)) {
      DeployPlacement::MarkUnavailable(*module->Entity);
    }
  }
  void CheckChargesOrCount(FrameEvent&, OwnVehicleNode&, EachOf<ObjectsNode> module) {
    const NeedsChargesOrObjects& needs = *module->Needs;
    // The size is cast to int so that the comparison is signed. With a limit of 2, a third object
    // makes the module available without charges.
    bool isAvailable = needs.Charges > 0 || needs.Limit < static_cast<int>(needs.Objects.size());
    (isAvailable ? DeployPlacement::MarkAvailable : DeployPlacement::MarkUnavailable)(*module->Entity);
  }

  void ResetUnlessMarked(FrameEvent&, ProgressNode& module) {
    if (!module.Entity->HasComponentOf<AvailableMarker>()) module.Progress->Value = 0;
  }
  // Enters the firing state in each frame while the action is held, so a module that becomes
  // available during a long press starts without a new one.
  void ActOnHeldAction(FrameEvent&, OwnVehicleNode&, EachOf<AvailableNode> module) {
    if (Input->IsActionHeld(WeaponActions::Fire)) TriggerState::EnterFiring(*module->Entity);
  }
  void LetGo(FrameEvent&, HeldNode& module, Joined<VehicleGroupComponent, DriverNode>,
             Self<Optional<OwnVehicleNode>> vehicle) {
    // An empty vehicle node, as when ControlEnabledComponent is missing, ends the firing even
    // while the action is still held.
    if (!vehicle || !Input->IsActionHeld(WeaponActions::Fire)) TriggerState::EnterIdle(*module.Entity);
  }
  // Runs when the vehicle stops being controllable. The handler that starts firing needs the same
  // node, so the state is closed here at once.
  void LetGoWithVehicle(ComponentRemovedEvent&, OwnVehicleNode&, EachOf<HeldNode> module) {
    TriggerState::EnterIdle(*module->Entity);
  }
  // The checks above run only for a vehicle under control. Without this, a module would keep the
  // marker from the last checked frame.
  void EndAvailability(ComponentRemovedEvent&, OwnVehicleNode&, EachOf<ModuleNode> module) {
    DeployPlacement::MarkUnavailable(*module->Entity);
  }

 private:
  // The next two functions mark the module as available if the value is high enough. Otherwise they return true.
  static bool AvailableIfPositive(float value, IEntity& entity) { return AvailableIfGreater(0, value, entity); }
  static bool AvailableIfGreater(float threshold, float value, IEntity& entity) {
    // Equal is not enough: a charge of 0.5 fails a threshold of 0.5. Written as a negation, the
    // test also rejects a value that is not a number.
    if (!(value > threshold)) return true;
    DeployPlacement::MarkAvailable(entity);
    return false;
  }

  static inline Injected<IInputService> Input;
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, DeployAvailabilitySystem);

}  // namespace game
