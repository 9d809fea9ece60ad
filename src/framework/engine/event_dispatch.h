#pragma once

#include "framework/engine/engine.h"

namespace game {

/// Sends events from code that may run before the engine exists.
class EventDispatch {
 public:
  /// To the engine's shared target when there is none. Does nothing without an engine.
  static bool Schedule(EcsEvent& event, IEntity* target = nullptr);
  template <class E>
  static E ScheduleNew(IEntity* target = nullptr) {  // its handlers' answer
    E event;
    Schedule(event, target);
    return event;
  }

 private:
  static inline Injected<IEngineService> engine;
};

}  // namespace game
