#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// A module or a battle object does what it is there for.
struct ActivationSignal : EcsEvent {};
struct ActivationPairSignal : EcsEvent {};  // the same to both sides of it

// Modules that the player triggers, to both sides: at once, and again after the module's delay.
struct ActionPairSignal : EcsEvent {};
struct DelayedActionSignal : EcsEvent {};

struct ActivationDelay : PlainComponent, SharedMarker {
  float Cooldown = 0, Delay = 0;  // seconds
  FIELDS(PlainComponent, Cooldown, Delay)
};

}  // namespace game
