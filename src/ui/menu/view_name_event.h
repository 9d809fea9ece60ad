#pragma once

#include "framework/event.h"

namespace game {

/// On the user: the menu shows a view of this name.
struct ViewNameEvent : EcsEvent {
  std::string Name;
  FIELDS(EcsEvent, Name)
};

}  // namespace game
