#pragma once

// Behaviours that pass something on to an animator or a material.

#include "framework/component.h"
#include "platform/core/behaviour.h"

namespace platform {
class Animator;
class Button;
}  // namespace platform

namespace game {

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

/// Lets clips write to the material of the graphic on its object.
class GraphicMaterialFloat : public Behaviour {
 public:
  FIELDS(Behaviour)

  void SetProgress(float value) { Set("_Progress", value); }
  void SetIntensity(float value) { Set("_Intensity", value); }

 private:
  void Set(std::string_view property, float value);
};

}  // namespace game
