#pragma once

#include "framework/framework.h"

namespace platform {
class CanvasGroup;
}

namespace game {

/// Hides an object, fades its own panel out, then hides that one as well.
class CanvasGroupFader : public Behaviour {
 public:
  Ref<CanvasGroup> Group;
  Ref<Component> Target;  // its object is deactivated first
  float FadeDuration = 1;
  FIELDS(Behaviour, Group, Target, FadeDuration)

  enum class Phase { Idle, Begun, HidePending, Fading };
  Phase State = Phase::Idle;
  float Rate = 0;  // alpha per second

  void Start() override;
  void Update() override;
  void Begin() { State = Phase::Begun; }
};

}  // namespace game
