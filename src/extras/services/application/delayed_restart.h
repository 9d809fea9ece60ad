#pragma once

#include "framework/framework.h"

namespace game {

/// Restarts the whole game after a delay.
class DelayedRestart : public Behaviour {
 public:
  int Delay = 0;  // seconds
  FIELDS(Behaviour, Delay)

  void Start() override { StartCoroutine(RestartAfterDelay()); }
  Routine RestartAfterDelay();
};

}  // namespace game
