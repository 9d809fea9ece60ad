#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class IEntity;

/// On a panel, a row or an item: the value to send to the server.
struct ForwardedValueComponent : PlainComponent, SharedMarker {
  std::int64_t Value = 0;
  FIELDS(PlainComponent, Value)
};
// On the first and the second of two selected values, which are sent together.
struct FirstChoiceMarker : PlainComponent, SharedMarker {};
struct SecondChoiceMarker : PlainComponent, SharedMarker {};
struct LinkedRefComponent : PlainComponent {  // on the user: the row that was selected last
  std::shared_ptr<IEntity> Reference;
  std::int64_t Value = 0;
};

// To the user, and forwarded to the server.
struct ValueForwardEvent : EcsEvent, SharedMarker {
  std::int64_t Value = 0;
  FIELDS(EcsEvent, Value)
};
struct LinkedValuesEvent : EcsEvent, SharedMarker {
  std::int64_t First = 0, Second = 0;
  FIELDS(EcsEvent, First, Second)
};

}  // namespace game
