#pragma once

#include "framework/framework.h"

namespace platform {
class CanvasGroup;
}

namespace game {

/// Deactivates the object of `Target`, fades out the group, and then destroys its own object.
class CanvasGroupFader : public Behaviour {
 public:
  Ref<CanvasGroup> Group;
  Ref<Component> Target;  // its object is deactivated before the fade-out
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
