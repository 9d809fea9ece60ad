#pragma once

#include "framework/event.h"

namespace game {

/// Asks everybody; yes, unless one of them sets the flag.
struct VetoQuery : EcsEvent {
  bool Vetoed = false;
  FIELDS(EcsEvent, Vetoed)
  static bool Ask();
};

}  // namespace game
