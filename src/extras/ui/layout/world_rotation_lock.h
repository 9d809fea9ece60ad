#pragma once

#include "framework/framework.h"

namespace game {

/// Keeps its object upright while its parents rotate.
class WorldRotationLock : public Behaviour {
 public:
  FIELDS(Behaviour)
  void LateUpdate() override;
};

}  // namespace game
