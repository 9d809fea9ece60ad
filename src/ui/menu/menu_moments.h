#pragma once

#include "framework/event.h"

namespace game {

// To the menu's entity, after the event that triggers them was handled.
struct RelayEventA : EcsEvent {};  // waiting requests can be shown now
struct RelayEventB : EcsEvent {};  // no popup covers the notices
struct RelayEventC : EcsEvent {};  // the home screen is open

}  // namespace game
