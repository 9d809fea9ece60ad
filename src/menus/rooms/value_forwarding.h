#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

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

/// Shows the count, or the name, that its entity has.
class TextHolder : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};
struct ShownCountComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};

/// A click on its entity opens the address.
struct LinkComponent : PlainComponent, SharedMarker {
  std::string Url;
  FIELDS(PlainComponent, Url)
};

/// Starts the step of a tutorial on its object once the value of its entity has passed the threshold.
struct ThresholdComponent : PlainComponent, SharedMarker {
  float Threshold = 0, Value = 0;
  FIELDS(PlainComponent, Threshold, Value)
};

}  // namespace game
