#pragma once

#include "framework/event.h"

namespace game {

// Sent to the menu's entity. Each event is delayed until all systems have handled its cause.
struct RelayEventA : EcsEvent {};  // waiting requests can be shown now
struct RelayEventB : EcsEvent {};  // no popup covers the notices
struct RelayEventC : EcsEvent {};  // the home screen is open

}  // namespace game
