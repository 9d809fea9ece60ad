#pragma once

// Includes all headers of animation: animators that follow a controller, and legacy animations that play single clips.

#include "platform/animation/animation_clip.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/animation/legacy_animation.h"
