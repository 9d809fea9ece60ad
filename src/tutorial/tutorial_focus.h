#pragma once

#include "framework/framework.h"
#include "platform/core/per_run.h"

namespace game {

/// Pulls parts of the menu in front of the tutorial's overlay.
struct TutorialFocus {
  static inline PerRun<bool> HoldLayout;  // a step has raised them: menus leave their canvases and layout alone
};

}  // namespace game
