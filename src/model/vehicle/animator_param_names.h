#pragma once

#include <array>

#include "framework/framework.h"

namespace game {

/// Parameters of the animators of vehicle models: three switches for the effects of the turret, for bursts of particles
/// and for the effects of the hull, the trigger of a shot, and the speed of the shot's clip.
inline constexpr std::array<const char*, 5> AnimatorParamNames{"TurretEffect", "BurstEffect", "HullEffect", "Fire",
                                                               "FireSpeed"};

}  // namespace game
