#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On an owned item with a quantity: for one piece of it to be used, or all.
struct UseOneRequestComponent : PlainComponent, SharedMarker {};
struct UseAllRequestComponent : PlainComponent, SharedMarker {};

/// On an owned item: so many pieces of it are to be used.
struct UnitRecord : EcsEvent, SharedMarker {
  std::int64_t Value = 1;
  FIELDS(EcsEvent, Value)
};

}  // namespace game
