#pragma once

#include "framework/engine/engine.h"

namespace game {

/// Sends events from code that may run before the engine exists.
class EventDispatch {
 public:
  /// Sends an event to the target, or to the engine's shared target if `target` is null. Does nothing without an
  /// engine.
  static bool Schedule(EcsEvent& event, IEntity* target = nullptr);
  template <class E>
  static E ScheduleNew(IEntity* target = nullptr) {  // returns the event, with the results of its handlers
    E event;
    Schedule(event, target);
    return event;
  }

 private:
  static inline Injected<IEngineService> engine;
};

}  // namespace game
