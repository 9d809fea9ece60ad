#pragma once

#include "framework/event.h"
#include "framework/injected.h"

namespace game {

class IEngineInternal;

/// Counts the open dialogs.
struct QueryEvent : EcsEvent {
  std::int64_t Counter = 0;
};

/// Checks whether a dialog is open.
struct EngineQuery {
  static bool Ask();  // returns true if no dialog is open

  static inline Injected<IEngineInternal> Engine;
};

}  // namespace game
