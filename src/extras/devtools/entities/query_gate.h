#pragma once

#include "framework/event.h"
#include "framework/injected.h"

namespace game {

class IEngineInternal;

/// Asks all handlers whether something is allowed now. Any of them can deny it.
struct GateQueryEvent : EcsEvent {
  bool Denied = false;
};

/// Allows or denies it for its own object.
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
