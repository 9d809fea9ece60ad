#pragma once

#include "framework/framework.h"

namespace game {

/// Runs `Operation(target)` when a display has reached its goal.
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
    if (!Target) ThrowNullReference("target of a completion");
    std::invoke(Operation, *Target);
  }
  bool FinishWhenReached(float current, float target) {  // true when this call finished
    if (Done || !(std::fabs(current - target) < 0.005f)) return false;
    Finish();
    return true;
  }
};

}  // namespace game
