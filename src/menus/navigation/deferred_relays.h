#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// On the menu's entity: follow-ups are wanted.
struct RelayFlagComponent : PlainComponent {
  bool Enabled = true;
  FIELDS(PlainComponent, Enabled)
};

// From buttons.
struct DeferredRelayHomeAndRelayCEvent : EcsEvent {};

}  // namespace game
