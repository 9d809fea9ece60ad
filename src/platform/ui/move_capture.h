#pragma once

#include "platform/ui/event_data.h"

namespace platform {

/// A list that can answer an arrow key before the selected control inside of it.
struct IMoveCapture {
  virtual bool TakeMove(MoveDirection direction) = 0;  // false leaves the key to the control

 protected:
  ~IMoveCapture() = default;
};

}  // namespace platform
