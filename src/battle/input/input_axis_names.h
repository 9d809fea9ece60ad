#pragma once

#include "battle/input/action_names.h"

namespace game {

/// Actions for aiming: the first three turn the camera, the others the turret. Every value except 0 counts as input.
inline constexpr std::array<std::string_view, 6> InputAxisNames{
    "CameraUp",          "CameraDown",         TurretActions::PitchPointer,
    TurretActions::Left, TurretActions::Right, TurretActions::Pointer};

}  // namespace game
