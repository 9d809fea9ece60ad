#pragma once

#include "framework/event.h"
#include "model/user/level_progress.h"

namespace game {

/// Asks an entity how far it has come.
struct LevelProgressRequestEvent : EcsEvent {
  LevelProgress Progress;  // the answer
};

}  // namespace game
