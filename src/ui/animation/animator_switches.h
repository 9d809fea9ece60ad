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

/// Sets a trigger of the animator `Delay` seconds after this behaviour starts.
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

/// Sets a flag of an animator while this behaviour is enabled.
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

// The next three classes are called by buttons and clips. They control the animator on the same object.

class AnimatorBoolSetter : public Behaviour {
 public:
  FIELDS(Behaviour)

  void SetOn();
  void SetOff();
};

/// Plays the animation that shows the object.
class AnimatorTriggerA : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Fire();
};

/// Plays the animation that hides the object.
class AnimatorTriggerB : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Fire();
};

/// Sets a flag of the animator at the first click on the button.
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

  void Replay();  // restarts the animator in its first state
  void FireTrigger();
};

class FlagAnimator : public Behaviour {
 public:
  static constexpr std::string_view FlagParameter = "Flag";
  FIELDS(Behaviour)
  bool Flag = false;

  void SetFlag(bool flag);
};

/// Controls the animator on the same object. Buttons call the methods.
class AnimatorSwitch : public Behaviour {
 public:
  static constexpr std::string_view ShownFlag = "Shown", PulseTrigger = "Pulse", OpenFlag = "Open";

  void Show();
  void Hide();
  void Pulse();
  void Close();            // destroys the object
  void ToggleExclusive();  // opens or closes this switch; opening it closes the switch that was opened last

  static Ref<AnimatorSwitch>& Current();  // the switch that was opened last; may be closed again
  FIELDS(Behaviour)

 private:
  Animator& GetAnimator() const;
};

/// Sets one of two triggers of the animator on the same object.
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
