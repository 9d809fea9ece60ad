#pragma once

#include "battle/camera/modes/camera_command.h"
#include "services/math/angle_stepper.h"

namespace game {

class IEntity;

/// How a camera flies from one mode to the next: along a raised arc, faster up to the middle and slower after it.
struct CameraTransitionState : PlainComponent {
  bool UsePrimarySettings = false;
  std::optional<CameraCommand> Command;  // none: back behind the vehicle
  Vector3 P0, P1, P2, P3;                // the path's control points
  AngleStepper PitchStepper, YawStepper;
  float PathLength = 0;    // metres from end to end
  float Acceleration = 0;  // m/s²
  float Speed = 0, Travelled = 0;
  bool Done = false;

  void Reset() { *this = {}; }
  /// Ends a flight that is under way and begins this one.
  static void Begin(IEntity& camera, std::optional<CameraCommand> command, bool usePrimarySettings = false);
};

/// On the camera's object, twice: for flights to another vehicle, and for all others.
class CameraTransitionSettings : public Behaviour {
 public:
  float ArcHeight = 1;     // metres above the higher end
  float Duration = 0.55f;  // seconds
  FIELDS(Behaviour, ArcHeight, Duration)
};
struct CameraTransitionLinks : PlainComponent {
  Ref<CameraTransitionSettings> Primary, Alternate;
  FIELDS(PlainComponent, Primary, Alternate)
};

}  // namespace game
