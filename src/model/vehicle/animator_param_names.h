#pragma once

#include <array>

#include "framework/framework.h"

namespace game {

/// Parameters that the animators of vehicle models share: the switches of the effects on turret, hull and their bursts,
/// the trigger of a shot, and the speed of its clip.
inline constexpr std::array<const char*, 5> AnimatorParamNames{"TurretEffect", "BurstEffect", "HullEffect", "Fire",
                                                               "FireSpeed"};

}  // namespace game
