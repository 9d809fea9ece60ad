#pragma once

#include "framework/component.h"
#include "ui/text/localization.h"
#include "ui/tooltips/tooltip.h"

namespace platform {
class Text;
}

namespace game {

class AmountLabel;

/// Shows the amount of a resource, with a tooltip and a badge for the price.
class ResourceCounterView : public Behaviour, public IComponent {
 public:
  Ref<Text> ValueText;
  LocalizedKey DefaultValueKey, DefaultHintKey, HintKey;
  Ref<TooltipSource> Hint;
  Ref<AmountLabel> Amount;
  FIELDS(Behaviour, ValueText, DefaultValueKey, DefaultHintKey, HintKey, Hint, Amount)
  std::int64_t Value = 0;

  void SetValue(std::int64_t value);
  void SetAmount(std::int32_t amount);  // hides the badge unless `amount` is above 0
  void ShowDefault();
};

}  // namespace game
