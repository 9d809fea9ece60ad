#pragma once

#include "framework/component.h"

namespace game {

class FillBar;

/// Shows the progress of a loading entity. Needs an animator on the same object.
class ProgressPopupView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view HighlightTrigger = "Highlight", FinishTrigger = "Finish";
  Ref<FillBar> Bar;
  FIELDS(Behaviour, Bar)
};

}  // namespace game
