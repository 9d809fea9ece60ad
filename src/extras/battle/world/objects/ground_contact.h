#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To a body that touches the ground.
struct GroundContactEvent : EcsEvent {};
/// On bodies that should receive GroundContactEvent.
struct GroundContactWatch : PlainComponent, SharedMarker {};

}  // namespace game
