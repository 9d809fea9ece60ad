#pragma once

#include "framework/framework.h"

namespace platform {
class Animator;
}

namespace game {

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

}  // namespace game
