#pragma once

#include "framework/framework.h"

namespace game {

// Prefabs of the battle display.

/// The whole of it: a camera of its own and, beside that, the canvas with everything on it.
Ref<GameObject> BattleHudPrefab();
/// What shows one slot.
Ref<GameObject> SlotIndicatorPrefab();

}  // namespace game
