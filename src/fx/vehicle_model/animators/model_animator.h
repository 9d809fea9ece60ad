#pragma once

#include "framework/component.h"
#include "platform/animation/animator.h"

namespace game {

/// The animator of an entity's model.
struct AnimatorComponent : PlainComponent {
  Ref<platform::Animator> Animator;
  FIELDS(PlainComponent, Animator)
};

/// On such an entity: this driver has its settings.
template <class Driver>  // a turret can have several
struct AnimatorDriverReady : PlainComponent {};

}  // namespace game
