#pragma once

#include "framework/component.h"
#include "platform/animation/animator.h"

namespace game {

/// To the objects above one whose animation is over.
struct AnimatedEffectEnded {};

/// Sets off an animation some seconds after it was armed.
class DelayedAnimatorTrigger : public Behaviour {
 public:
  static constexpr const char* TriggerName = "Start";

  Ref<platform::Animator> Animator;
  float Delay = 3;  // seconds
  FIELDS(Behaviour, Animator, Delay)

  float Remaining = 0;
  bool Fired = false, Armed = false;

  void OnEnable() override { ResetTimer(); }
  void ResetTimer();
  void Arm() { Armed = true; }
  void Update() override;
  void Finish();  // called by the animation; somebody above has to hear of it
  void Show() { GetGameObject()->SetActive(true); }
};

/// On an object that shows shots of its weapon: not those that are still too far ahead.
struct TimedTriggerSettings : Behaviour, IComponent {
  Ref<platform::Animator> Animator;
  std::string TriggerName = "Flash";
  float MaxLead = 1;  // seconds
  FIELDS(Behaviour, Animator, TriggerName, MaxLead)
};

}  // namespace game
