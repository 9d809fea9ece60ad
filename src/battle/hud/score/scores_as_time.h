#pragma once

#include "framework/component.h"

namespace game {

// In battles where players collect time, scores are shown as minutes and seconds.

struct CounterTimeFormat : Behaviour, IComponent {};  // next to numbers that are seconds
struct RemainderView : Behaviour, IComponent {};

}  // namespace game
