#pragma once

#include "framework/component.h"
#include "platform/animation/animator.h"

namespace game {

/// Plays a clip on another object's animator.
struct AnimatorTriggerRelay : Behaviour, IComponent {
  static constexpr std::string_view Trigger = "Changed";
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Animator)
  void Fire() { Animator->SetTrigger(Trigger); }
};

/// Two flags that clips and prefabs set, passed on to the object's animator.
struct AnimatorFlagsView : Behaviour {
  static constexpr std::string_view SecondFlag = "Highlighted";
  bool FlagA = false, FlagB = false;
  FIELDS(Behaviour, FlagA, FlagB)
  void SetFlagPair(bool first, bool second) { FlagA = first, FlagB = second; }
  void Apply();
  void OnEnable() override { Apply(); }
  void OnDidApplyAnimationProperties() override { Apply(); }
};

struct IntSetting : Behaviour {
  int Value = 2;
  FIELDS(Behaviour, Value)
};

}  // namespace game
