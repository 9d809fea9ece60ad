#pragma once

#include "framework/framework.h"
#include "platform/machine/input.h"

namespace game {

// Names of actions that the player binds keys to. They are stored with his choices and never change.

struct DriveActions {
  static constexpr std::string_view TurnRight = "TurnRight", TurnLeft = "TurnLeft", Forward = "Forward",
                                    Backward = "Backward";
};

struct TurretActions {
  static constexpr std::string_view Left = "TurretLeft", Right = "TurretRight", Centre = "TurretCentre",
                                    AlternateCentre = "TurretCentreMouse", Hold = "TurretHold";
  static constexpr std::string_view Pointer = "TurretPointer";       // the mouse sideways,
  static constexpr std::string_view PitchPointer = "CameraPointer",  // and up and down
      ElevationPointer = "GunPointer";
};

struct WeaponActions {
  static constexpr std::string_view Fire = "Fire";
};

struct AbilityActions {
  static constexpr std::string_view Blast = "Blast";
};

/// Aims with the mouse while it is held, for players who chose that.
inline constexpr KeyCode MouseAimKey = KeyCode::Mouse1;

}  // namespace game
