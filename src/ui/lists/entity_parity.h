#pragma once

#include "framework/entity.h"

namespace game {

/// Tells rows of two kinds apart: 0 or 1, and -1 for odd ids below 0.
inline int EntityParity(const IEntity& entity) { return static_cast<int>(entity.Id() % 2); }

}  // namespace game
