#pragma once

#include "framework/event.h"

namespace game {

/// Sent to the engine's shared target when the scene is unloaded or the game quits.
struct SceneReleaseEvent : EcsEvent {};

}  // namespace game
