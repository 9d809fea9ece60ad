#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animation_clip.h"
#include "platform/animation/animator.h"

namespace game {

// For weapons that charge before they fire, from the server: the speed of charging and the duration of the shot.

struct ScaleRateComponent : PlainComponent, SharedMarker {
  float Rate = 0;
  FIELDS(PlainComponent, Rate)
};
struct SecondTimeComponent : PlainComponent, SharedMarker {
  float Value = 0;  // seconds
  FIELDS(PlainComponent, Value)
};

/// Scales two clips: one to a rate, the other to a duration.
class ScaledClipDriver : public Behaviour, public IComponent {
 public:
  std::string TriggerA = "Charge", TriggerB = "Discharge", TriggerC = "Release", TriggerD = "Cancel",
              FirstSpeedName = "ChargeSpeed", SecondSpeedName = "ReleaseSpeed";
  int Factor = 2;
  Ref<AnimationClip> FirstClip, SecondClip;
  FIELDS(Behaviour, TriggerA, TriggerB, TriggerC, TriggerD, FirstSpeedName, SecondSpeedName, Factor, FirstClip,
         SecondClip)

  Ref<platform::Animator> Animator;

  void Setup(const Ref<platform::Animator>& animator, float rate, float time);
  void StartA();  // the animator reacts in the same frame
  void StartB() { Switch(triggerC, triggerB); }
  void FireC() { Animator->SetTrigger(triggerC); }
  void FireD() { Animator->SetTrigger(triggerD); }

 private:
  void Switch(int from, int to);
  int triggerA = 0, triggerB = 0, triggerC = 0, triggerD = 0;
};

}  // namespace game
