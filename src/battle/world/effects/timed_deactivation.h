#pragma once

#include "framework/framework.h"

namespace game {

/// Some time after each activation its object goes back to its pool; without one it is switched off.
class TimedDeactivation : public Behaviour {
 public:
  float Delay = 1;  // seconds
  FIELDS(Behaviour, Delay)

  void OnEnable() override;

 private:
  void Deactivate();
};

}  // namespace game
