#pragma once

#include "framework/event.h"
#include "framework/injected.h"

namespace game {

class IEngineInternal;

/// Every open dialog counts itself.
struct QueryEvent : EcsEvent {
  std::int64_t Counter = 0;
};

/// Asks whether no dialog is open.
struct EngineQuery {
  static bool Ask();  // whether nobody has claimed the query

  static inline Injected<IEngineInternal> Engine;
};

}  // namespace game
