#pragma once

#include "platform/ui/event_data.h"

namespace platform {

/// Implemented by lists that can use an arrow key before the selected control inside them gets it.
struct IMoveCapture {
  virtual bool TakeMove(MoveDirection direction) = 0;  // returns false to leave the key to the control

 protected:
  ~IMoveCapture() = default;
};

}  // namespace platform
