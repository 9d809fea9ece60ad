#pragma once

#include "framework/component.h"
#include "framework/framework.h"
#include "framework/node.h"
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

class AnimatorTriggerA : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Fire();  // shows
};

class AnimatorTriggerB : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Fire();  // hides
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

}  // namespace game
