#pragma once

#include "framework/framework.h"

namespace game {

/// The player's input by the names of actions.
class IInputService {
 public:
  virtual ~IInputService() = default;
  virtual bool IsActionHeld(std::string_view action) = 0;
  virtual bool IsActionTriggered(std::string_view action) = 0;  // in the frame in which a key went down
  virtual float ActionValue(std::string_view action) = 0;
  virtual float AxisValue(std::string_view action, bool requireInEveryContext) = 0;
  virtual bool AnyKeyDown() = 0;  // a key went down, or one of the main actions moves
};

}  // namespace game
