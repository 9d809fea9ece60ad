#pragma once

#include "framework/component.h"

namespace game {

// In battles where players collect time, scores read as minutes and seconds.

struct CounterTimeFormat : Behaviour, IComponent {};  // its numbers are seconds
struct RemainderView : Behaviour, IComponent {};

}  // namespace game
