#pragma once

#include "framework/component.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// Beside a DualMarkerView: the name of its item.
class TwinMarkerLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

}  // namespace game
