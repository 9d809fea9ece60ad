#pragma once

#include "audio/players/sound_slot.h"
#include "framework/component.h"
#include "platform/animation/animator.h"

namespace game {

/// Switches a bool parameter of the model's animator.
class AnimatorBoolDriver : public Behaviour, public IComponent {
 public:
  std::string ParameterName = "Charging";
  FIELDS(Behaviour, ParameterName)

  int ParameterHash = 0;
  Ref<platform::Animator> Animator;

  void Setup(const Ref<platform::Animator>& animator) {
    Animator = animator;
    ParameterHash = platform::Animator::StringToHash(ParameterName);
  }
  void On() { Animator->SetBool(ParameterHash, true); }
  void Off() { Animator->SetBool(ParameterHash, false); }
};
class SecondAnimatorBoolDriver : public AnimatorBoolDriver {
 public:
  SecondAnimatorBoolDriver() { ParameterName = "Aiming"; }
  FIELDS(AnimatorBoolDriver)
};

/// A bool parameter with several users: it is true until the last one has reset it.
class AnimatorBoolCounter : public Behaviour {
 public:
  Ref<Component> AnimatorSource;
  std::string ParameterName;
  FIELDS(Behaviour, AnimatorSource, ParameterName)

  Ref<platform::Animator> Animator;
  int Holders = 0;

  void Awake() override { Animator = AnimatorSource->GetComponent<platform::Animator>(); }
  void Acquire() {
    if (Holders++ == 0) Animator->SetBool(ParameterName, true);
  }
  void Release() {
    if (Holders-- == 1) Animator->SetBool(ParameterName, false);
  }
};

// On a weapon whose driver has its animator, and can set the parameter.
struct BoolDriverReady : PlainComponent {};
struct SecondBoolDriverReady : PlainComponent {};

}  // namespace game
