#pragma once

#include "framework/framework.h"

namespace game {

/// Covers the ground and the walls of the practice map with snow, and lets snow fall.
void BuildPracticeSnow(GameObject& snow);

}  // namespace game
