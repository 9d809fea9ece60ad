#pragma once

#include "framework/framework.h"

namespace game {

/// The screen of the containers.
class ItemGridScreen : public Behaviour {
 public:
  FIELDS(Behaviour)
  virtual void Rebuild() {}
};

}  // namespace game
