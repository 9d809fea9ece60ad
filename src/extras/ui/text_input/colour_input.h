#pragma once

#include "framework/framework.h"

namespace platform {
class InputField;
}

namespace game {

/// A text field for a colour with six hexadecimal digits.
class HtmlColourInput : public Behaviour {
 public:
  Ref<InputField> Field;
  FIELDS(Behaviour, Field)

  Color Colour() const;  // white for invalid input
  void SetColour(const Color& colour);
  void OnEdited();
  void Start() override;
};

}  // namespace game
