#pragma once

#include "framework/component.h"
#include "platform/animation/animator.h"

namespace game {

/// Sent upwards from an object whose animation has ended.
struct AnimatedEffectEnded {};

/// Starts an animation some seconds after `Arm` was called.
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
  void Finish();  // called by the animation; throws if no object above receives the message
  void Show() { GetGameObject()->SetActive(true); }
};

/// On a weapon whose animator shows its shots. Shots that are more than `MaxLead` in the future are ignored.
struct TimedTriggerSettings : Behaviour, IComponent {
  Ref<platform::Animator> Animator;
  std::string TriggerName = "Flash";
  float MaxLead = 1;  // seconds
  FIELDS(Behaviour, Animator, TriggerName, MaxLead)
};

}  // namespace game
