#pragma once

#include "framework/framework.h"

namespace game {

/// Runs a routine that belongs to no behaviour, on an object of its own.
class CoroutineHost : public Behaviour {
 public:
  static Coroutine Run(Routine routine);

 private:
  Routine RunThenDestroy(Routine routine);
};

}  // namespace game
