#pragma once

#include "framework/event.h"
#include "framework/injected.h"

namespace game {

class IEngineInternal;

/// Asks everybody whether something may happen now. One "no" is enough.
struct GateQueryEvent : EcsEvent {
  bool Denied = false;
};

/// The word of its own object on it.
class GateSwitch : public Behaviour {
 public:
  bool IsOpen = true;
  FIELDS(Behaviour, IsOpen)
};

struct QueryGate {
  static bool IsAllowed(const Ref<GameObject>& object);

  static inline Injected<IEngineInternal> EngineService;
};

}  // namespace game
