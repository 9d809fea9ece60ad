#pragma once

#include "framework/framework.h"

namespace game {

/// Periodically releases unused assets.
class PeriodicCollector : public Behaviour {
 public:
  float Interval = 0;  // seconds
  FIELDS(Behaviour, Interval)
  float NextTime = 0;

  void Update() override;
};

}  // namespace game
