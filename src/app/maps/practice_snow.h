#pragma once

#include "framework/framework.h"

namespace game {

/// Snow lies on the ground and on the walls of the practice map, and falls.
void BuildPracticeSnow(GameObject& snow);

}  // namespace game
