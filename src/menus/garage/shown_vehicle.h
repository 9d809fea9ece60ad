#pragma once

#include "model/vehicle/shown_vehicle.h"

namespace game {

/// Whether a prefab has the components that this part needs. Logs a warning if not, because the server chooses the
/// prefab.
bool CanBe(ShownPart part, const Ref<Object>& prefab);

}  // namespace game
