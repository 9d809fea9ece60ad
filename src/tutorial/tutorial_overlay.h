#pragma once

#include "framework/framework.h"

namespace game {

/// Leads the player through a step of a tutorial, over everything else.
class TutorialOverlay : public Behaviour {
 public:
  FIELDS(Behaviour)
  bool IsShown = false;     // until it has faded out
  bool BackAllowed = true;  // it is closed

  static Ref<TutorialOverlay> Instance() { return FindObjectOfType<TutorialOverlay>(true); }
};

}  // namespace game
