#pragma once

#include "framework/framework.h"

namespace game {

/// A panel that takes the keyboard while it is shown.
class AnimatedFocusPanel : public Behaviour {
 public:
  FIELDS(Behaviour)
  bool Dismissable = false;  // any click or key closes it
  virtual void Hide() { GetGameObject()->SetActive(false); }
};

}  // namespace game
