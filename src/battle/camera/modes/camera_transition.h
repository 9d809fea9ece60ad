#pragma once

#include "battle/camera/modes/camera_command.h"
#include "services/math/angle_stepper.h"

namespace game {

class IEntity;

/// The flight of a camera from one mode to the next, along a raised arc. The camera accelerates until the middle of the
/// path, then slows down.
struct CameraTransitionState : PlainComponent {
  bool UsePrimarySettings = false;
  std::optional<CameraCommand> Command;  // null: returns to the place behind the vehicle
  Vector3 P0, P1, P2, P3;                // the path's control points
  AngleStepper PitchStepper, YawStepper;
  float PathLength = 0;    // metres from end to end
  float Acceleration = 0;  // m/s²
  float Speed = 0, Travelled = 0;
  bool Done = false;

  void Reset() { *this = {}; }
  /// Starts a flight. A flight that has not ended is cancelled.
  static void Begin(IEntity& camera, std::optional<CameraCommand> command, bool usePrimarySettings = false);
};

/// Settings for the flights of a camera. The camera's object has one component for flights to another vehicle, and one
/// for all other flights.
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
