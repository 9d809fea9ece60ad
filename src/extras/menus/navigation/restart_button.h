#pragma once

#include "framework/framework.h"

namespace game {

/// Its button starts the game anew.
class StaticActionButton : public Behaviour {
 public:
  void Awake() override;
};

}  // namespace game
