#include "practice/battle/practice_fighter.h"

#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"

namespace game {

bool PracticeFighter::IsHere() const {
  const ServerEntity* vehicle = world.Find(VehicleId());
  return world.Find(PlayerId()) && world.Find(WeaponId()) && vehicle && vehicle->HasComponentOf<HealthComponent>() &&
         vehicle->HasComponentOf<MovementRevisionComponent>() &&
         (IsPerson() || vehicle->HasComponentOf<BotDestination>());
}

bool PracticeFighter::IsAlive() const { return IsHere() && VehicleEntity().HasComponentOf<ControlEnabledComponent>(); }

void PracticeFighter::Appear(const MovementState& place) {
  movement = place;
  hasMoved = false;
  appearedAt = clock.Now;
}

/// Whether a message was sent before the vehicle appeared at its new place. The first message from the new place
/// arrives soon, and its position is close to that place.
bool PracticeFighter::IsOutdated(const MovementPacket& packet) const {
  constexpr float reach = 5;         // metres
  constexpr double slowestLine = 5;  // seconds
  return packet.State && !hasMoved && clock.Now < appearedAt + slowestLine &&
         Vector3::Distance(packet.State->Position, movement.Position) > reach;
}

void PracticeFighter::Hear(const MovementPacket& packet) {
  turretAngle = packet.TurretAngle.value_or(turretAngle);
  if (!packet.State || IsOutdated(packet)) return;
  movement = *packet.State;
  hasMoved = true;
  heardAt = clock.Now;
  moveAxis = packet.MoveAxis;
}

Vector3 PracticeFighter::PresentPosition() const {
  constexpr float untold = 5;  // metres; a vehicle that has driven farther would have sent a message
  const auto* limits = hasMoved ? VehicleEntity().TryGetComponentOf<SpeedConfigComponent>() : nullptr;
  if (!limits) return Position();
  const Vector3 velocity = movement.Velocity;
  const float speed = velocity.Magnitude();
  float seconds = static_cast<float>(clock.Now - heardAt);
  Vector3 acceleration = Heading() * Vector3::Forward * (moveAxis * limits->Acceleration);
  acceleration = acceleration * Mathf::Clamp01(1 - speed / limits->MaxSpeed);
  if (moveAxis == 0) {  // the vehicle rolls to a halt
    seconds = std::min(seconds, speed / limits->Acceleration);
    acceleration = velocity.Normalized() * -limits->Acceleration;
  }
  const Vector3 way = (velocity + acceleration * (seconds / 2)) * seconds;
  return Position() + way.Normalized() * std::min(way.Magnitude(), untold);
}

}  // namespace game
