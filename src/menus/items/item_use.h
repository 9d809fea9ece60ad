#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On an owned item with a quantity: the player uses the item once, or uses up the whole quantity.
struct UseOneRequestComponent : PlainComponent, SharedMarker {};
struct UseAllRequestComponent : PlainComponent, SharedMarker {};

/// To the server, on an owned item: the player uses the item `Value` times.
struct UnitRecord : EcsEvent, SharedMarker {
  std::int64_t Value = 1;
  FIELDS(EcsEvent, Value)
};

}  // namespace game
