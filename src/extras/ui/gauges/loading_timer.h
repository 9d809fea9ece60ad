#pragma once

#include "extras/ui/gauges/step_behaviour.h"

namespace game {

/// Finishes its step after `Limit` seconds.
class LoadingTimer : public StepBehaviour {
 public:
  float Limit = 5;  // seconds
  FIELDS(StepBehaviour, Limit)

  float Total = 0;

  void Update() override;
};

}  // namespace game
