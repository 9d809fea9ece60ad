#pragma once

#include "framework/component.h"

namespace game {

/// On the entity that leads through the pages of a room.
struct ScreenHistoryComponent : PlainComponent {};

}  // namespace game
