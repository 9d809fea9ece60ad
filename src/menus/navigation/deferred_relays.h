#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// On the menu's entity: allows the menu to send follow-up events.
struct RelayFlagComponent : PlainComponent {
  bool Enabled = true;
  FIELDS(PlainComponent, Enabled)
};

struct HomeButtonClickedEvent : EcsEvent {};

}  // namespace game
