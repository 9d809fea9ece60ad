#pragma once

#include "framework/event.h"
#include "model/user/level_progress.h"

namespace game {

/// Asks an entity for its level and points.
struct LevelProgressRequestEvent : EcsEvent {
  LevelProgress Progress;  // the result
};

}  // namespace game
