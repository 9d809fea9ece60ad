#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class IEntity;

// Panels that stand for a value, and hand it to the server.

/// On a panel or a row, or on what that refers to.
struct ForwardedValueComponent : PlainComponent, SharedMarker {
  std::int64_t Value = 0;
  FIELDS(PlainComponent, Value)
};
struct FirstChoiceMarker : PlainComponent, SharedMarker {};  // on the two values that a panel has been set to
struct SecondChoiceMarker : PlainComponent, SharedMarker {};
struct LinkedRefComponent : PlainComponent {  // on the user: the row that he has selected last
  std::shared_ptr<IEntity> Reference;
  std::int64_t Value = 0;
};

// On the user, to the server.
struct ValueForwardEvent : EcsEvent, SharedMarker {
  std::int64_t Value = 0;
  FIELDS(EcsEvent, Value)
};
struct LinkedValuesEvent : EcsEvent, SharedMarker {
  std::int64_t First = 0, Second = 0;
  FIELDS(EcsEvent, First, Second)
};

}  // namespace game
