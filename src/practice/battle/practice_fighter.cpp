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
  latest = {};
  latest.State = place;
  hasMoved = false;
  appearedAt = clock.Now;
}

/// Whether a message was sent before the vehicle appeared at its new place. The first message from the new place
/// arrives soon, and its position is close to that place.
bool PracticeFighter::IsOutdated(const MovementPacket& packet) const {
  constexpr float reach = 5;         // metres
  constexpr double slowestLine = 5;  // seconds
  return packet.State && !hasMoved && clock.Now < appearedAt + slowestLine &&
         Vector3::Distance(packet.State->Position, Position()) > reach;
}

void PracticeFighter::Hear(const MovementPacket& packet) {
  if (IsOutdated(packet)) return;
  latest.TurretAngle = packet.TurretAngle.value_or(latest.TurretAngle);
  latest.TurretAxis = packet.TurretAxis;
  latest.Axes = {packet.MoveAxis, packet.TurnAxis};
  if (!packet.State) return;
  latest.State = *packet.State;
  hasMoved = true;
  heardAt = clock.Now;
}

Vector3 PracticeFighter::PresentPosition() const {
  constexpr float untold = 5;  // metres; a vehicle that has driven farther would have sent a message
  const auto* limits = hasMoved ? VehicleEntity().TryGetComponentOf<SpeedConfigComponent>() : nullptr;
  if (!limits) return Position();
  const Vector3 velocity = Movement().Velocity;
  const float speed = velocity.Magnitude();
  float seconds = static_cast<float>(clock.Now - heardAt);
  Vector3 acceleration = Heading() * Vector3::Forward * (latest.Axes.Move * limits->Acceleration);
  acceleration = acceleration * Mathf::Clamp01(1 - speed / limits->MaxSpeed);
  if (latest.Axes.Move == 0) {  // the vehicle rolls to a halt
    seconds = std::min(seconds, speed / limits->Acceleration);
    acceleration = velocity.Normalized() * -limits->Acceleration;
  }
  const Vector3 way = (velocity + acceleration * (seconds / 2)) * seconds;
  return Position() + way.Normalized() * std::min(way.Magnitude(), untold);
}

}  // namespace game
