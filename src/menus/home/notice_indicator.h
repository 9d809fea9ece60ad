#pragma once

#include "framework/component.h"

namespace platform {
class Animator;
}  // namespace platform

namespace game {

/// Lights up while a notice holds a reward.
class NoticeIndicator : public Behaviour, public IComponent {
 public:
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Animator)
};

}  // namespace game
