#pragma once

#include "platform/core/behaviour.h"
#include "platform/core/engine_event.h"

namespace game {

/// Tells when its object goes: what was opened from a screen closes with that.
class LeaveHook : public Behaviour {
 public:
  EngineEvent<> Left;
  FIELDS(Behaviour, Left)

  void OnDisable() override { Left.Invoke(); }
};

}  // namespace game
