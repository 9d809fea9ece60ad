#pragma once

#include "framework/framework.h"

namespace game {

/// Adds everything on the practice map that vehicles do not touch: textures, baked light, a road, the sea and hills
/// around the map, grass, rubble and lamps.
void DressPracticeMap(GameObject& map, const Ref<GameObject>& ground, const std::vector<Ref<GameObject>>& walls,
                      bool isWinter);

}  // namespace game
