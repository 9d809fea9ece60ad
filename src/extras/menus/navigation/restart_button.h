#pragma once

#include "framework/framework.h"

namespace game {

/// A button that restarts the game.
class StaticActionButton : public Behaviour {
 public:
  void Awake() override;
};

}  // namespace game
