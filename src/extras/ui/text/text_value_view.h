#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// Shows a value that must be a text.
class TextValueView : public Behaviour {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)
  void SetValue(const Boxed& value);  // throws InvalidCastError for other types
};

}  // namespace game
