#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace platform {
class Animator;
}

namespace game {

// To the entity of an animation.
struct PlayForwardEvent : EcsEvent {};
struct PlayBackwardEvent : EcsEvent {};

/// A state of an animator that runs in both directions.
class ReversibleAnimation : public Behaviour, public IComponent {
 public:
  int Layer = 0;
  std::string StateName = "Turn", SpeedParameter = "Speed";
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Layer, StateName, SpeedParameter, Animator)
};

}  // namespace game
