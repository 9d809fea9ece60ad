#pragma once

#include "framework/component.h"
#include "framework/framework.h"
#include "framework/node.h"
#include "model/vehicle/animator_param_names.h"
#include "platform/animation/animator.h"
#include "platform/core/behaviour.h"

namespace platform {
class Animator;
class Button;
}  // namespace platform

namespace game {

/// Sets a trigger some time after its start.
class DelayedTrigger : public Behaviour {
 public:
  float Delay = 0;  // seconds
  Ref<platform::Animator> Animator;
  std::string TriggerName;
  FIELDS(Behaviour, Delay, Animator, TriggerName)
  void Start() override { StartCoroutine(Run()); }

 private:
  Routine Run();
};

/// Holds a flag of an animator while it is enabled.
class AnimatorBoolOnEnable : public Behaviour {
 public:
  Ref<platform::Animator> Animator;
  std::string Parameter;
  FIELDS(Behaviour, Animator, Parameter)

  void OnEnable() override { Set(true); }
  void OnDisable() override { Set(false); }

 private:
  void Set(bool value);
};

// For buttons and clips; these drive the animator beside them.

class AnimatorBoolSetter : public Behaviour {
 public:
  FIELDS(Behaviour)

  void SetOn();
  void SetOff();
};

/// Shows its object with an animation.
class AnimatorTriggerA : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Fire();
};

/// Hides its object with an animation.
class AnimatorTriggerB : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Fire();
};

/// The first click on its button sets a flag.
class OneShotAnimatorButton : public Behaviour {
 public:
  static constexpr std::string_view ClickedFlag = "Clicked";

  Ref<platform::Animator> Animator;
  Ref<platform::Button> Button;
  FIELDS(Behaviour, Animator, Button)

  void Start() override;

 private:
  void OnClick();
};

class TriggeredAnimationView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view Trigger = "Play";

  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Animator)

  void Replay();  // from its first state
  void FireTrigger();
};

class FlagAnimator : public Behaviour {
 public:
  static constexpr std::string_view FlagParameter = "Flag";
  FIELDS(Behaviour)
  bool Flag = false;

  void SetFlag(bool flag);
};

/// Drives the animator of its object from buttons.
class AnimatorSwitch : public Behaviour {
 public:
  static constexpr std::string_view ShownFlag = "Shown", PulseTrigger = "Pulse", OpenFlag = "Open";

  void Show();
  void Hide();
  void Pulse();
  void Close();            // destroys its object
  void ToggleExclusive();  // opening one closes the one that was opened last

  static Ref<AnimatorSwitch>& Current();  // opened last, perhaps closed since
  FIELDS(Behaviour)

 private:
  Animator& GetAnimator() const;
};

/// Two triggers of the animator on the same object.
class AnimatorTriggerPair : public Behaviour, public IComponent {
 public:
  std::string TriggerNameA = "Calm", TriggerNameB = AnimatorParamNames[3];
  FIELDS(Behaviour, TriggerNameA, TriggerNameB)

  int HashA = 0, HashB = 0;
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
