#pragma once

#include "battle/input/action_names.h"

namespace game {

/// Actions that aim: the first three turn the camera, the others the turret. Exactly 0 is no input.
inline constexpr std::array<std::string_view, 6> InputAxisNames{
    "CameraUp",          "CameraDown",         TurretActions::PitchPointer,
    TurretActions::Left, TurretActions::Right, TurretActions::Pointer};

}  // namespace game
