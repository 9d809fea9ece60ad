/*
 * Compares two movement states within tolerances and tells whether a packet's axes fit the
 * one-byte form. NearlyEquals needs all four comparisons to succeed and stops at the first that
 * fails. Distances and speeds are compared as squares to avoid a square root, so 0.09 stands for
 * 0.3 m and 0.25 for 0.5 m/s.
 */
#include "net/movement/movement_packet.h"

namespace game {

bool MovementState::PositionsNear(const MovementState& a, const MovementState& b) {
  return (a.Position - b.Position).SqrMagnitude() < 0.09f;
}

bool MovementState::OrientationsNear(const MovementState& a, const MovementState& b) {
  // A quaternion and its negative describe the same rotation, hence the absolute value. The cap at
  // 1 keeps a rounding error from taking acos out of its domain, where it gives NaN.
  float dot = std::min(std::abs(Quaternion::Dot(a.Orientation, b.Orientation)), 1.0f);
  // The angle between the orientations is twice acos(dot), so 4 degrees corresponds to a dot of
  // about 0.99939.
  return dot > 0.999999f || 2 * std::acos(dot) * 57.29578f < 4;
}

bool MovementState::VelocitiesNear(const MovementState& a, const MovementState& b) {
  return (a.Velocity - b.Velocity).SqrMagnitude() < 0.25f;
}

bool MovementState::AngularVelocitiesNear(const MovementState& a, const MovementState& b) {
  constexpr float Tolerance = 0.17453292f;
  Vector3 difference = a.AngularVelocity - b.AngularVelocity;
  return std::abs(difference.X) < Tolerance && std::abs(difference.Y) < Tolerance && std::abs(difference.Z) < Tolerance;
}

bool MovementState::NearlyEquals(const MovementState& a, const MovementState& b) {
  return PositionsNear(a, b) && OrientationsNear(a, b) && VelocitiesNear(a, b) && AngularVelocitiesNear(a, b);
}

std::string MovementState::ToText() const {
  return FormatText("position {0}, velocity {1}, angular velocity {2}, orientation {3}", Position, Velocity,
                    AngularVelocity, Orientation);
}

bool MovementPacket::CanUseControlByte() const {
  // An axis of 0.5 fails the test, because MovementControl can hold nothing between -1, 0 and 1.
  auto isStep = [](float axis) { return axis == -1 || axis == 0 || axis == 1; };
  return isStep(MoveAxis) && isStep(TurnAxis) && isStep(TurretAxis);
}

std::string MovementPacket::ToText() const { return FormatText("state: {0}; turret: {1}", State, TurretAngle); }

}  // namespace game
