/*
 * Keeps the chassis numbers that come from the server within usable ranges, and moves the current
 * speed limits towards their targets. The ranges also protect later divisions by ray counts and
 * lengths.
 */
#include "battle/vehicle/driving/chassis.h"

#include "services/math/mend_number.h"

namespace game {

REGISTER(ChassisConfigComponent);
REGISTER(SpeedConfigComponent);
REGISTER(HandlingConfigComponent);
REGISTER(ChassisMassComponent);
REGISTER(SuspensionDampingComponent);
REGISTER(RayCastRateComponent);

void ChassisConfigComponent::Mend() {
  MendNumber("a vehicle's TrackWidth", TrackWidth, 0, 10, 0.6f);
  MendNumber("a vehicle's RaysPerTrack", RaysPerTrack, 2, 32, 5);
  MendNumber("a vehicle's MaxRayLength", MaxRayLength, 0.1f, 10, 1.3f);
  // Needs the mended MaxRayLength, so it comes last. The gap of 0.01 keeps the divisor of the
  // spring coefficient above 0.
  MendNumber("a vehicle's RestLength", RestLength, 0, MaxRayLength - 0.01f, MaxRayLength * 0.77f);
}

void SpeedConfigComponent::Mend() {
  MendNumber("a vehicle's MaxSpeed", MaxSpeed, 0, 200, 12);
  MendNumber("a vehicle's MaxTurnSpeed", MaxTurnSpeed, 0, 720, 90);
  MendNumber("a vehicle's Acceleration", Acceleration, 0, 1000, 8);
}

void HandlingConfigComponent::Mend() {
  MendNumber("a vehicle's BrakeAcceleration", BrakeAcceleration, 0, 1000, 16);
  MendNumber("a vehicle's SideGrip", SideGrip, 0, 1000, 10);
  MendNumber("a vehicle's TurnAcceleration", TurnAcceleration, 0, 10000, 130);
  MendNumber("a vehicle's CounterTurnAcceleration", CounterTurnAcceleration, 0, 10000, 200);
}

void ChassisMassComponent::Mend() { MendNumber("a vehicle's Mass", Mass, 1, 1e6f, 2000); }

void SuspensionDampingComponent::Mend() { MendNumber("a vehicle's Damping", Damping, 0, 1e6f, 1500); }

// Stops exactly at the target instead of passing it. With a RiseRate of 1, a step of 0.02 s lifts
// 10 to 10.02 on the way to 12.
float LimitStepper::Step(float seconds) {
  if (Target > Current) {
    Current = std::min(Current + seconds * RiseRate, Target);
  } else if (Target < Current) {
    Current = std::max(Current - seconds * FallRate, Target);
  }
  return Current;
}

}  // namespace game
