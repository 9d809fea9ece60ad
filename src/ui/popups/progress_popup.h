#pragma once

#include "framework/component.h"

namespace game {

class FillBar;

struct LoadingShownMarker : PlainComponent {};  // on what is loaded, while the popup tells of it

/// Shows how far something has been loaded. An animator stands beside it.
class ProgressPopupView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view HighlightTrigger = "Highlight", FinishTrigger = "Finish";
  Ref<FillBar> Bar;
  FIELDS(Behaviour, Bar)
};

}  // namespace game
