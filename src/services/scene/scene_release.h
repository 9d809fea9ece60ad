#pragma once

#include "framework/event.h"

namespace game {

/// The scene goes away, or the game ends. Sent to the engine's shared target.
struct SceneReleaseEvent : EcsEvent {};

}  // namespace game
