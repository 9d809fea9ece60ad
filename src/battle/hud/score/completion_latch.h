#pragma once

#include "framework/framework.h"

namespace game {

/// Calls `Operation` on the target once, when an animated value has reached its goal.
template <auto Operation, class T>
class CompletionLatch {
 public:
  T Target{};  // a pointer or a Ref
  bool Done = false;

  void FinishOnce() {
    if (!Done) Finish();
  }
  void Finish() {
    Done = true;
    if (!Target) ThrowNullReference("the target of a finished animation");
    std::invoke(Operation, *Target);
  }
  bool FinishWhenReached(float current, float target) {  // true if this call ran the operation
    if (Done || !(std::fabs(current - target) < 0.005f)) return false;
    Finish();
    return true;
  }
};

}  // namespace game
