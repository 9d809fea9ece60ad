#pragma once

#include "framework/event.h"

namespace game {

// To the menu's entity, once the event that caused them has been handled.
struct RelayEventA : EcsEvent {};  // requests that have waited can be shown
struct RelayEventB : EcsEvent {};  // nothing covers the notices
struct RelayEventC : EcsEvent {};  // the player is at home

}  // namespace game
