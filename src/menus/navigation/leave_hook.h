#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/core/engine_event.h"

namespace game {

/// Raises `Left` when its object is hidden, so that windows opened from a screen close with that screen.
class LeaveHook : public Behaviour {
 public:
  EngineEvent<> Left;
  FIELDS(Behaviour, Left)

  void OnDisable() override { Left.Invoke(); }
};

}  // namespace game
