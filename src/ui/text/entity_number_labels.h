#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// Shows the number of its entity.
class DecimalNumberLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  void SetNumber(std::int64_t value);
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

}  // namespace game
