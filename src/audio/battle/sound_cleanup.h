#pragma once

#include "framework/component.h"

namespace game {

/// On the entity with the battle's mixer.
struct SoundCleanupSettings : PlainComponent {
  float Delay = 1;  // minimum number of seconds that a sound continues after the removal of its entity
  FIELDS(PlainComponent, Delay)
};

}  // namespace game
