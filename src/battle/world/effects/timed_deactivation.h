#pragma once

#include "framework/framework.h"

namespace game {

/// Returns its object to the pool some time after each activation. An object without a pool is deactivated.
class TimedDeactivation : public Behaviour {
 public:
  float Delay = 1;  // seconds
  FIELDS(Behaviour, Delay)

  void OnEnable() override;

 private:
  void Deactivate();
};

}  // namespace game
