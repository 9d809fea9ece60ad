#pragma once

#include "framework/event.h"
#include "framework/injected.h"

namespace game {

class IEngineInternal;

/// Sent by `QueryGate::IsAllowed`. Any handler can set `Denied`; the result is then false.
struct GateQueryEvent : EcsEvent {
  bool Denied = false;
};

/// Decides whether `QueryGate::IsAllowed` can return true for its object.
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
