#include "battle/vehicle/driving/push_off.h"

#include "battle/vehicle/safe_physics.h"

namespace game {

REGISTER(PushOff);

void PushOff::Note(const Collision& collision) {
  constexpr float steepest = 0.5f;  // surfaces with a slope below 60 degrees are ground, not obstacles
  if (std::exchange(notedAt, Clocks().Fixed) != Clocks().Fixed) touches.clear();
  for (const CollisionContact& contact : collision.Contacts) {
    if (std::fabs(contact.Normal.Y) > steepest) continue;
    touches.push_back(
        {contact.Point, Vector3(contact.Normal.X, 0, contact.Normal.Z).Normalized(), collision.Rigidbody});
  }
}

void PushOff::GiveWay(Rigidbody& body, float seconds) {
  constexpr float glancing = 2.5f;  // m/s along the obstacle; a faster vehicle slides along it
  const bool isOfLastStep = Clocks().Fixed - notedAt < 1.5 * Clocks().FixedDelta;
  if (!isOfLastStep) return;
  const Vector3 gain = body.AccumulatedForce() * (seconds / body.Mass());
  if (PushesStraight(body)) {
    const Vector3 spin = body.AngularVelocity();
    return PhysicsUtil::SetAngularVelocitySafe(body, {spin.X, 0, spin.Z});
  }
  Vector3 velocity = body.Velocity();
  for (const auto& [point, away, other] : touches) {
    const Vector3 obstacle = other ? other->GetPointVelocity(point) : Vector3::Zero;
    const Vector3 along = Vector3::Cross(Vector3::Up, away);
    if (std::fabs(Vector3::Dot(velocity - obstacle, along)) > glancing) continue;
    const Vector3 turning = Vector3::Cross(body.AngularVelocity(), point - body.WorldCenterOfMass());
    const float speed = Vector3::Dot(velocity - obstacle + gain + turning, away);
    if (speed < 0) velocity -= away * speed;
  }
  PhysicsUtil::SetVelocitySafe(body, velocity);
}

bool PushOff::PushesStraight(const Rigidbody& body) {
  constexpr float leastThrust = 1;  // m/s²
  // An obstacle within 60 degrees of the hull's axis blocks the front or the back, not a side.
  constexpr float facing = 0.5f;
  constexpr float enough = 0.2f;     // metres that the other vehicle has to move
  constexpr double longestPush = 2;  // seconds; a vehicle that has not moved by then counts as a wall
  const Vector3 forward = body.Rotation() * Vector3::Forward;
  const float thrust = Vector3::Dot(body.AccumulatedForce(), forward) / body.Mass();
  bool isHeldBehind = false, isAtWall = false;
  Ref<Rigidbody> pushed;
  for (const auto& [point, away, other] : touches) {
    // Negative if the thrust pushes against the obstacle.
    const float side = Vector3::Dot(away, forward) * Mathf::Sign(thrust);
    if (side > facing) isHeldBehind = true;
    if (side >= -facing) continue;
    if (other && !other->IsKinematic) {
      pushed = other;
    } else {
      isAtWall = true;
    }
  }
  if (!pushed || isAtWall || !(std::fabs(thrust) > leastThrust)) {
    push = {};
    return false;
  }
  if (push.Vehicle != pushed) {
    if (!isHeldBehind) return false;
    push = {pushed, pushed->Position(), Clocks().Fixed};
  }
  if (Vector3::Distance(pushed->Position(), push.From) > enough) {
    push = {};
    return false;
  }
  return Clocks().Fixed - push.Since < longestPush;
}

}  // namespace game
