#pragma once

#include "framework/framework.h"

namespace game {

/// Stays upright while its parents turn.
class WorldRotationLock : public Behaviour {
 public:
  FIELDS(Behaviour)
  void LateUpdate() override;
};

}  // namespace game
