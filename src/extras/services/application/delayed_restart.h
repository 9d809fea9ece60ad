#pragma once

#include "framework/framework.h"

namespace game {

/// Starts the whole game anew after a while.
class DelayedRestart : public Behaviour {
 public:
  int Delay = 0;  // seconds
  FIELDS(Behaviour, Delay)

  void Start() override { StartCoroutine(RestartAfterDelay()); }
  Routine RestartAfterDelay();
};

}  // namespace game
