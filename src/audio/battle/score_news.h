#pragma once

#include "framework/event.h"

namespace game {

/// To a side that has scored. In a battle with many points a score is no news, and this event is not sent.
struct ScoreNewsEvent : EcsEvent {};

}  // namespace game
