/*
 * Launches a vehicle that enters or stays in the trigger, on an arc towards the target, by handing
 * a start velocity to its `LaunchVelocity` component.
 */
#include "battle/weapons/projectiles/ballistic_launcher.h"

#include "battle/vehicle/contacts/entity_link.h"
#include "battle/vehicle/driving/launch_velocity.h"
#include "battle/vehicle/vehicle_state.h"
#include "platform/physics/physics.h"

namespace game {

REGISTER(BallisticLauncher);

void BallisticLauncher::OnTrigger(const Ref<Collider>& other) {
  Ref<Rigidbody> body = other->AttachedRigidbody();
  if (!body) return;
  if ((body->Position() - GetTransform()->Position()).SqrMagnitude() > TriggerRadiusSqr) return;
  Ref<EntityLink> link = body->GetComponent<EntityLink>();
  // Bodies without a linked entity, and vehicles whose control is not enabled, stay on the ground.
  if (!link || !link->Entity || !link->Entity->HasComponentOf<ControlEnabledComponent>()) return;

  const Vector3 velocity = LaunchVelocityFor(body->Position(), Target->Position());
  if (auto* launch = link->Entity->TryGetComponentOf<LaunchVelocity>()) {
    if (!launch->IsSuspending()) launch->Start(velocity);  // ignored while the vehicle is still being launched
  } else {
    link->Entity->AddComponentOf<LaunchVelocity>([&](auto& first) { first.Start(velocity); });
  }
}

// On level ground, the range is s² sin(2a) / g for the speed s and the angle a.
Vector3 BallisticLauncher::LaunchVelocityFor(const Vector3& from, const Vector3& to) const {
  // The height difference is dropped, so the arc fits best when both points are level.
  const Vector3 way(to.X - from.X, 0, to.Z - from.Z);
  const float angle = LaunchAngle * Mathf::Deg2Rad;
  // At 45 degrees, 40 m and a gravity of 9.81, this is sqrt(392.4), about 19.8 m/s.
  const float speed = std::sqrt(Physics::Gravity().Magnitude() * way.Magnitude() / std::sin(2 * angle));
  return (way.Normalized() + Vector3::Up * std::tan(angle)).Normalized() * speed;
}

}  // namespace game
