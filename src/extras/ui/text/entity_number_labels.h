#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// Shows the points of its entity.
class DecimalNumberLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  void SetNumber(std::int64_t value);
};

/// Shows the count or the name of its entity.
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
