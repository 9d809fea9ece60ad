#pragma once

#include "framework/event.h"

namespace game {

struct UpdateStartedEvent : EcsEvent {};  // the new build is downloaded
struct UpdateLaunchEvent : EcsEvent {};   // and takes over
struct UpdateFailedEvent : EcsEvent {};

}  // namespace game
