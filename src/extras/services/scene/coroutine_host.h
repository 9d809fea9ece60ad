#pragma once

#include "framework/framework.h"

namespace game {

/// Runs a coroutine that belongs to no other behaviour, on its own object.
class CoroutineHost : public Behaviour {
 public:
  static Coroutine Run(Routine routine);

 private:
  Routine RunThenDestroy(Routine routine);
};

}  // namespace game
