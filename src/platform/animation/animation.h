#pragma once

// Animators that follow a controller, and legacy animations that play one clip after another.

#include "platform/animation/animation_clip.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/animation/legacy_animation.h"
