#pragma once

#include "framework/event.h"

namespace game {

/// Asks all handlers for permission. Any of them can refuse by setting `Vetoed`.
struct VetoQuery : EcsEvent {
  bool Vetoed = false;
  FIELDS(EcsEvent, Vetoed)
  static bool Ask();
};

}  // namespace game
