#pragma once

#include "framework/framework.h"

namespace game {

/// Actions that aim: the first three turn the camera, the others the turret. Exactly 0 is no input.
inline constexpr std::array<std::string_view, 6> InputAxisNames{"CameraUp",   "CameraDown",  "CameraPointer",
                                                                "TurretLeft", "TurretRight", "TurretPointer"};

}  // namespace game
