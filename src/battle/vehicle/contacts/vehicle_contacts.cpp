/*
 * Applies three corrections to the physics of vehicles in the fixed step. Overlapping vehicles are
 * pushed apart by ConvexCollision, and the engine's own separation is turned off for a vehicle
 * that got such a push. A vehicle that moves forward gets a yaw torque if just one of its front
 * corners would clip a wall. A tilted vehicle gets a torque that brings it upright, or that keeps
 * up the roll it already has.
 */
#include "battle/vehicle/contacts/vehicle_contacts.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/contacts/convex_collision.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "services/math/game_layers.h"

namespace game {

INSTALL("BattleInstaller.RegisterCoreSystems", 500, VehicleContactSystem);

VehicleContactSystem::VehicleContactSystem() {
  On<&VehicleContactSystem::ResolveVehicleContacts>();
  On<&VehicleContactSystem::DeflectFromWallCorner>();
  On<&VehicleContactSystem::RightVehicle>();
}

// Returns null if the collider is not a box, so callers must check the result.
static BoxCollider* MainPart(const BodyCollidersComponent& colliders) {
  return dynamic_cast<BoxCollider*>(colliders.MainPartCollider.Pointer());
}

void VehicleContactSystem::ResolveVehicleContacts(FixedUpdateEvent&, VehicleNode& vehicle,
                                                  All<NodeList<VehicleNode>> others) {
  BoxCollider* box = MainPart(*vehicle.Colliders);
  const Ref<Rigidbody>& body = vehicle.Body->Rigidbody;
  if (!body) return;
  // Restored before the box is checked, so that a 0 from an earlier step does not outlast the
  // contact.
  body->MaxDepenetrationVelocity = DefaultDepenetrationVelocity;
  if (!box || !box->Enabled) return;
  Bounds bounds = box->Bounds();
  bool hasPushed = false;
  for (VehicleNode& other : others) {
    if (other.Entity == vehicle.Entity || !other.Body->Rigidbody) continue;
    BoxCollider* otherBox = MainPart(*other.Colliders);
    if (!otherBox || !otherBox->Enabled || !bounds.Intersects(otherBox->Bounds())) continue;
    if (!other.Entity->HasComponentOf<CollidableVehicleComponent>() &&
        !other.Entity->HasComponentOf<UnsmoothedMovementComponent>()) {
      continue;
    }
    // `|=` does not short-circuit: Resolve still runs for further vehicles after a first push.
    hasPushed |= ConvexCollision::Resolve(*body, *box, *other.Body->Rigidbody, *otherBox);
  }
  if (hasPushed) body->MaxDepenetrationVelocity = 0;
}

void VehicleContactSystem::DeflectFromWallCorner(FixedUpdateEvent&, DrivenNode& vehicle) {
  BoxCollider* box = MainPart(*vehicle.Colliders);
  if (!vehicle.Body->Rigidbody || !box) return;
  Rigidbody& body = *vehicle.Body->Rigidbody;
  Ref<Transform> transform = body.GetTransform();
  Vector3 forward = transform->Forward(), velocity = body.Velocity();
  if (!(Vector3::Dot(velocity.Normalized(), forward) > 0)) return;

  const Vector3 size = box->Size;
  Vector3 left = transform->TransformPoint({-size.X / 2, size.Y / 4, size.Z / 2});
  Vector3 right = transform->TransformPoint({size.X / 2, size.Y / 4, size.Z / 2});
  Vector3 inward = transform->Right() * 0.3f;
  float speed = Vector3::Project(velocity, forward).Magnitude();
  // Looks a quarter of a second ahead, plus 0.1 m: 2.6 m at 10 m/s.
  float length = speed * 0.25f + 0.1f;
  bool hitsLeft = WallAhead(left, forward, length), hitsRight = WallAhead(right, forward, length);
  // Two hits mean a wall across the front, none a free way. Just a single hit can be a corner.
  if (hitsLeft == hitsRight) return;
  // A longer ray, 0.3 m closer to the middle, must miss. If it hits too, the obstacle is wider
  // than a corner.
  if (WallAhead(hitsLeft ? left + inward : right - inward, forward, length * 1.2f)) return;
  PhysicsUtil::AddTorqueSafe(body, 0, speed * body.Mass() * (hitsLeft ? 2.0f : -2.0f), 0);
}

/// Whether a steep surface is in this direction.
bool VehicleContactSystem::WallAhead(const Vector3& origin, const Vector3& direction, float length) {
  RaycastHit hit;
  // Below 0.3, the surface is tilted by more than about 72 degrees, so gentler slopes do not count
  // as walls.
  return Physics::Raycast(origin, direction, hit, length, LayerMasks::Ground) &&
         std::fabs(hit.Normal.Normalized().Y) < 0.3f;
}

void VehicleContactSystem::RightVehicle(FixedUpdateEvent&, DrivenNode& vehicle) {
  if (!vehicle.Body->Rigidbody) return;
  Rigidbody& body = *vehicle.Body->Rigidbody;
  Ref<Transform> transform = body.GetTransform();
  float upright = transform->Up().Y;
  // 0.9 is the cosine of about 26 degrees; smaller tilts are left alone.
  if (upright >= 0.9f) return;
  float gravity = Physics::Gravity().Y / -10;
  if (upright <= 0) {  // on its side or its roof: supports the current roll
    Vector3 spin = body.AngularVelocity();
    // Without a noticeable spin there is no roll to support, so a vehicle lying still gets no
    // torque.
    if (!(spin.Magnitude() > 0.2f)) return;
    float roll = transform->InverseTransformDirection(spin).Normalized().Z;
    PhysicsUtil::AddRelativeTorqueSafe(body, {0, 0, body.Mass() * 0.5f * gravity * Mathf::Sign(roll)});
    return;
  }
  float most = body.Mass() * 4 * gravity;
  Vector3 right = transform->Right(), forward = transform->Forward();
  // Opposite axes cannot both point down, so `||` applies one torque of a pair at most. Leaning 30
  // degrees to the right gives `down` = 0.5, and so a quarter of `most`.
  TryRightingTorque(body, right, {0, 0, most}) || TryRightingTorque(body, -right, {0, 0, -most});
  TryRightingTorque(body, forward, {-most, 0, 0}) || TryRightingTorque(body, -forward, {most, 0, 0});
}

/// Applies the torque if the axis points down. The steeper the axis, the stronger the torque.
bool VehicleContactSystem::TryRightingTorque(Rigidbody& body, const Vector3& axis, const Vector3& torque) {
  float down = -axis.Y;
  if (!(down > 0)) return false;
  PhysicsUtil::AddRelativeTorqueSafe(body, torque * (down * down));
  return true;
}

}  // namespace game
