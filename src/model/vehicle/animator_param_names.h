#pragma once

#include <array>

#include "framework/framework.h"

namespace game {

/// Parameters of the animators of vehicle models: the switches of the effects on the turret, of their bursts and on the
/// hull, the trigger of a shot, and the speed of its clip.
inline constexpr std::array<const char*, 5> AnimatorParamNames{"TurretEffect", "BurstEffect", "HullEffect", "Fire",
                                                               "FireSpeed"};

}  // namespace game
