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
  MendNumber("TrackWidth", TrackWidth, 0, 10, 0.6f);
  MendNumber("RaysPerTrack", RaysPerTrack, 2, 32, 5);
  MendNumber("MaxRayLength", MaxRayLength, 0.1f, 10, 1.3f);
  MendNumber("RestLength", RestLength, 0, MaxRayLength - 0.01f, MaxRayLength * 0.77f);
}

void SpeedConfigComponent::Mend() {
  MendNumber("MaxSpeed", MaxSpeed, 0, 200, 12);
  MendNumber("MaxTurnSpeed", MaxTurnSpeed, 0, 720, 90);
  MendNumber("Acceleration", Acceleration, 0, 1000, 8);
}

void HandlingConfigComponent::Mend() {
  MendNumber("BrakeAcceleration", BrakeAcceleration, 0, 1000, 16);
  MendNumber("SideGrip", SideGrip, 0, 1000, 10);
  MendNumber("TurnAcceleration", TurnAcceleration, 0, 10000, 130);
  MendNumber("CounterTurnAcceleration", CounterTurnAcceleration, 0, 10000, 200);
}

void ChassisMassComponent::Mend() { MendNumber("Mass", Mass, 1, 1e6f, 2000); }

void SuspensionDampingComponent::Mend() { MendNumber("Damping", Damping, 0, 1e6f, 1500); }

float LimitStepper::Step(float seconds) {
  if (Target > Current) {
    Current = std::min(Current + seconds * RiseRate, Target);
  } else if (Target < Current) {
    Current = std::max(Current - seconds * FallRate, Target);
  }
  return Current;
}

}  // namespace game
