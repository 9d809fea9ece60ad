#pragma once

#include "framework/framework.h"

namespace game {

/// The player's part of the battle display: a camera of its own and, beside that, what he reads of his vehicle, his
/// slots and the battle.
void BuildBattleHud(GameObject& display);
/// What shows one slot.
Ref<GameObject> SlotIndicatorPrefab();

}  // namespace game
