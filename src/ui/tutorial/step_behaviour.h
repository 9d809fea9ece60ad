#pragma once

#include "framework/framework.h"

namespace game {

/// A step, of a tutorial for example, that waits for something.
class StepBehaviour : public Behaviour {
 public:
  FIELDS(Behaviour)
  bool Finished = false;
  virtual void Finish() { Finished = true; }
};

}  // namespace game
