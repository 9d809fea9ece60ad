#pragma once

#include "ui/animation/animated_panel.h"

namespace platform {
class Animator;
}

namespace game {

/// A page of the store. If the page shows containers, updates them before it appears.
class MenuPagePanel : public AnimatedPanel {
 public:
  static constexpr std::string_view HighlightParameter = "Highlight";
  bool HighlightFlag = true;
  Ref<Animator> FlagAnimator;
  FIELDS(AnimatedPanel, HighlightFlag, FlagAnimator)

  void PrepareShow() override;
};

}  // namespace game
