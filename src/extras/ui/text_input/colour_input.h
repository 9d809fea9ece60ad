#pragma once

#include "framework/framework.h"

namespace platform {
class InputField;
}

namespace game {

/// A colour that is typed as six hexadecimal digits.
class HtmlColourInput : public Behaviour {
 public:
  Ref<InputField> Field;
  FIELDS(Behaviour, Field)

  Color Colour() const;  // white when it is none
  void SetColour(const Color& colour);
  void OnEdited();
  void Start() override;
};

}  // namespace game
