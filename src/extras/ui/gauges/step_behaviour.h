#pragma once

#include "framework/framework.h"

namespace game {

/// Base class for steps that wait for something, for example in a tutorial.
class StepBehaviour : public Behaviour {
 public:
  FIELDS(Behaviour)
  bool Finished = false;
  virtual void Finish() { Finished = true; }
};

}  // namespace game
