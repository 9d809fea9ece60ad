#pragma once

#include "ui/tooltips/tooltip.h"

namespace platform {
class Text;
}

namespace game {

/// Shows the name of an item.
class ItemNameLabel : public Behaviour, public ITooltipContent {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)
  void Bind(const Boxed& item);  // throws InvalidCastError if `item` is not an ItemViewModel
  void SetContent(const Boxed& content) override { Bind(content); }
};

}  // namespace game
