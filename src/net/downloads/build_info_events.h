#pragma once

#include "framework/event.h"

namespace game {

struct BuildInfoEmptyEvent : EcsEvent {};
struct BuildInfoFailedEvent : EcsEvent {};       // nothing was received
struct BuildInfoInterruptedEvent : EcsEvent {};  // only a part was received
struct BuildInfoUnreadableEvent : EcsEvent {};

}  // namespace game
