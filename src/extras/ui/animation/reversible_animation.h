#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace platform {
class Animator;
}

namespace game {

// To the entity of a ReversibleAnimation.
struct PlayForwardEvent : EcsEvent {};
struct PlayBackwardEvent : EcsEvent {};

/// Plays a state of the animator forwards or backwards.
class ReversibleAnimation : public Behaviour, public IComponent {
 public:
  int Layer = 0;
  std::string StateName = "Turn", SpeedParameter = "Speed";
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Layer, StateName, SpeedParameter, Animator)
};

}  // namespace game
