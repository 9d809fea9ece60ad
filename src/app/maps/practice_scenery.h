#pragma once

#include "framework/framework.h"

namespace game {

/// Adds what is only seen of the practice map: textures, baked light, a road, the sea and hills around it, grass,
/// rubble and lamps.
void DressPracticeMap(GameObject& map, const Ref<GameObject>& ground, const std::vector<Ref<GameObject>>& walls,
                      bool isWinter);

}  // namespace game
