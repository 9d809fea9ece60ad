#pragma once

#include "framework/framework.h"

namespace game {

/// Adds what is only seen of the practice map: baked light, the sea around it, grass, rubble and lamps.
void DressPracticeMap(GameObject& map, const std::vector<Ref<GameObject>>& walls);

}  // namespace game
