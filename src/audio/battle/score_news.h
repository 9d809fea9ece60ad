#pragma once

#include "framework/event.h"

namespace game {

/// To a side that has scored. Not sent in battles with many points, where a single score is not important.
struct ScoreNewsEvent : EcsEvent {};

}  // namespace game
