#pragma once

#include "framework/component.h"
#include "platform/ui/text.h"

namespace game {

/// Shows a number as text. A custom formatter can replace the digits with words.
class FormattedValueLabel : public Behaviour, public IComponent {
 public:
  using Formatter = std::function<std::string(int)>;
  Ref<Text> Label;
  int Value = 0;
  FIELDS(Behaviour, Label, Value)

  void SetValue(int value) { Value = value, Refresh(); }
  void SetFormatter(Formatter value) { formatter = std::move(value), Refresh(); }
  void ResetFormatter() { formatter = &Decimal; }
  void Refresh() const { Label->SetContent(formatter(Value)); }

 private:
  static std::string Decimal(int value) { return platform::ToText(value); }
  Formatter formatter = &Decimal;
};

}  // namespace game
