#pragma once

#include "framework/framework.h"

namespace game {

/// The movement of a hull, in metres, metres per second and radians per second.
struct MovementState {
  Vector3 Position;  // centre of the hull's bounds
  Vector3 Velocity;
  Vector3 AngularVelocity;
  Quaternion Orientation;
  RECORD(Position, Velocity, AngularVelocity, Orientation)

  static bool PositionsNear(const MovementState& a, const MovementState& b);          // at most 0.3 m
  static bool OrientationsNear(const MovementState& a, const MovementState& b);       // at most 4 degrees
  static bool VelocitiesNear(const MovementState& a, const MovementState& b);         // at most 0.5 m/s
  static bool AngularVelocitiesNear(const MovementState& a, const MovementState& b);  // at most 10 degrees/s per axis
  static bool NearlyEquals(const MovementState& a, const MovementState& b);
  std::string ToText() const;
};

/// Stores three axes in one byte. Each axis is -1, 0 or 1.
class MovementControl {
 public:
  MovementControl() = default;
  explicit MovementControl(std::uint8_t bits) : bits(bits) {}
  std::uint8_t Bits() const { return bits; }

  std::int32_t TurnAxis() const { return Axis(0); }
  std::int32_t MoveAxis() const { return Axis(2); }
  std::int32_t TurretAxis() const { return Axis(4); }
  void SetTurnAxis(std::int32_t value) { SetAxis(0, value); }  // only uses the sign of `value`
  void SetMoveAxis(std::int32_t value) { SetAxis(2, value); }
  void SetTurretAxis(std::int32_t value) { SetAxis(4, value); }
  bool operator==(const MovementControl&) const = default;

 private:
  std::int32_t Axis(int minus) const { return (bits >> (minus + 1) & 1) - (bits >> minus & 1); }
  void SetAxis(int minus, std::int32_t value) {
    int cleared = bits & ~(3 << minus);
    bits = static_cast<std::uint8_t>(cleared | (value > 0 ? 2 << minus : value < 0 ? 1 << minus : 0));
  }
  std::uint8_t bits = 0;  // two bits for each axis, from the lowest: turn, move, turret
};

/// A message about the movement and the controls of a vehicle.
struct MovementPacket {
  std::optional<MovementState> State;
  std::optional<float> TurretAngle;  // degrees
  float MoveAxis = 0, TurnAxis = 0, TurretAxis = 0;
  std::int32_t TimeMs = 0;
  RECORD(State, TurretAngle, MoveAxis, TurnAxis, TurretAxis, TimeMs)

  bool CanUseControlByte() const;
  std::string ToText() const;
};

}  // namespace game
