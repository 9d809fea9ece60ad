#pragma once

#include "model/vehicle/shown_vehicle.h"

namespace game {

/// Returns whether `prefab` has the components that `part` needs. Logs a warning if not, because the server chooses the
/// prefab.
bool CanBe(ShownPart part, const Ref<Object>& prefab);

}  // namespace game
