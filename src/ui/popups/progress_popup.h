#pragma once

#include "framework/component.h"

namespace game {

class FillBar;

/// Shows how far something has been loaded. An animator stands beside it.
class ProgressPopupView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view HighlightTrigger = "Highlight", FinishTrigger = "Finish";
  Ref<FillBar> Bar;
  FIELDS(Behaviour, Bar)
};

}  // namespace game
