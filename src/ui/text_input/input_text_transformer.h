#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/ui/input_field.h"

namespace platform {
class InputField;
}

namespace game {

/// Rewrites the text of the input field on the same object while the player types.
class InputTextTransformer : public Behaviour {
 public:
  FIELDS(Behaviour)
  void OnValueChanged(const std::string& text);
  void Awake() override;

 protected:
  virtual std::string Prepare(const std::string& text) = 0;
  virtual std::string MapChar(char32_t character, int index) = 0;

 private:
  Ref<InputField> field;
  bool applying = false;
};

}  // namespace game
