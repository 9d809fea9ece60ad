#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To a module or a battle object: starts its effect.
struct ActivationSignal : EcsEvent {};
/// To a module and its vehicle, or to a battle object and the enemy that touches it.
struct ActivationPairSignal : EcsEvent {};

// To the player's vehicle and the module whose key was pressed: the first event immediately, the second after the
// module's delay.
struct ActionPairSignal : EcsEvent {};
struct DelayedActionSignal : EcsEvent {};

struct ActivationDelay : PlainComponent, SharedMarker {
  float Cooldown = 0, Delay = 0;  // seconds
  FIELDS(PlainComponent, Cooldown, Delay)
};

}  // namespace game
