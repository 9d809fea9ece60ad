#pragma once

// Tests use these members of Animator: `Writes`, `FinishClip`, `SetState`.

#include "platform/animation/animation.h"
