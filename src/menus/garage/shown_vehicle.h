#pragma once

#include "model/vehicle/shown_vehicle.h"

namespace game {

/// Whether a prefab has what this part needs. The server chooses prefabs by name; a warning tells of the wrong ones.
bool CanBe(ShownPart part, const Ref<Object>& prefab);

}  // namespace game
