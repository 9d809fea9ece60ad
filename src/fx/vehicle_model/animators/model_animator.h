#pragma once

#include "framework/component.h"
#include "platform/animation/animator.h"

namespace game {

/// The animator of an entity's model.
struct AnimatorComponent : PlainComponent {
  Ref<platform::Animator> Animator;
  FIELDS(PlainComponent, Animator)
};

/// On the entity of a model: the driver was configured.
template <class Driver>  // a turret can have several drivers
struct AnimatorDriverReady : PlainComponent {};

}  // namespace game
