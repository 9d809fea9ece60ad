#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"

namespace platform {
class Text;
}

namespace game {

/// Shows a stat, with or without the details in brackets.
class StatValueLabel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view ValuePlaceholder = "{value}", SecondPlaceholder = "{second}";

  Ref<platform::Text> Text;
  std::string Template, SecondText, ValueText;
  bool Detailed = false;
  FIELDS(Behaviour, Text, Template, SecondText, ValueText, Detailed)

  void SetText(std::string_view text);
  void Refresh(bool detailed);
};

}  // namespace game
