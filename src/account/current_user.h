#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the entity of the person who is signed in at this machine.
struct CurrentUserComponent : PlainComponent, SharedMarker {};

}  // namespace game
