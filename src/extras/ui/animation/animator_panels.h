#pragma once

#include "framework/framework.h"

namespace platform {
class Animator;
}  // namespace platform

namespace game {

/// A panel that a bool parameter of its animator shows and hides.
class VisibilityAnimatorPanel : public Behaviour {
 public:
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Animator)

  void Show();
  void Hide();
};

/// A panel that appears with an animation.
class TriggerPanel : public Behaviour {
 public:
  Ref<GameObject> Shown;
  FIELDS(Behaviour, Shown)
  void Show();
};

}  // namespace game
