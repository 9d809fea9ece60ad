#pragma once

// What tests can set and read is part of Animator: `Writes`, `FinishClip`, `SetState`.

#include "platform/animation/animation.h"
