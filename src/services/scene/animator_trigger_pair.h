/*
 * Fires one of two animator triggers by hash. Awake finds the animator and hashes both names, so
 * it must run before FireA or FireB, and a name changed later has no effect until it runs again.
 */
#pragma once

#include "framework/component.h"
#include "platform/animation/animator.h"
#include "services/scene/animator_param_names.h"

namespace game {

/// Two triggers of the animator on the same object.
class AnimatorTriggerPair : public Behaviour, public IComponent {
 public:
  std::string TriggerNameA = "Calm", TriggerNameB = AnimatorParamNames[3];
  FIELDS(Behaviour, TriggerNameA, TriggerNameB)

  int HashA = 0, HashB = 0;
  // This member has the name of its class, so the class is written with its namespace here.
  Ref<platform::Animator> Animator;

  void Awake() override {
    Animator = GetComponent<platform::Animator>();
    HashA = platform::Animator::StringToHash(TriggerNameA);
    HashB = platform::Animator::StringToHash(TriggerNameB);
  }
  void FireA() { Animator->SetTrigger(HashA); }
  void FireB() { Animator->SetTrigger(HashB); }
};

}  // namespace game
