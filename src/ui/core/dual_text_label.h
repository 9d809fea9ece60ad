#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace platform {
class Animator;
class Text;
}  // namespace platform

namespace game {

// To the entity of a label; its text comes with a TextChangedEvent.
struct LabelPulseEvent : EcsEvent {};
struct LabelSecondPulseEvent : EcsEvent {};

/// One text on a front and a back, so that an animation can turn it over.
class DualTextLabel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view TurningState = "Turning", HiddenFlag = "Hidden";
  static constexpr std::string_view PulseTrigger = "Pulse", SecondPulseTrigger = "SecondPulse";

  Ref<platform::Animator> Animator;
  Ref<Text> Front, Back;
  bool UseAnimator = false;
  FIELDS(Behaviour, Animator, Front, Back, UseAnimator)

  void SetText(std::string_view text);
  void SetTextAnimated(std::string_view text);  // the back follows when the label is not being turned
  const std::string& FrontText() const;
  const std::string& BackText() const;
  bool IsAnimatorReady() const;
  static void ShowByAnimatorFlag(const Ref<platform::Animator>& animator);  // hidden without the flag

 private:
  bool isStarted = false;
};

}  // namespace game
