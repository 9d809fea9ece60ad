#pragma once

#include "framework/component.h"

namespace game {

/// Beside the battle's mixer.
struct SoundCleanupSettings : PlainComponent {
  float Delay = 1;  // seconds that sounds live on without their entity, or until their clips have ended
  FIELDS(PlainComponent, Delay)
};

}  // namespace game
