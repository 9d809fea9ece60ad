#pragma once

#include "framework/framework.h"

namespace game {

/// Hides an object for a while.
class TimedReshow : public Behaviour {
 public:
  Ref<GameObject> Target;
  float Delay = 1;  // seconds
  FIELDS(Behaviour, Target, Delay)

  void Hide() {
    Target->SetActive(false);
    InvokeAfter(Delay, &TimedReshow::Show);
  }
  void CancelShow() { CancelInvoke(&TimedReshow::Show); }
  void Show() { Target->SetActive(true); }
};

}  // namespace game
