#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Whether a trigger is held. A weapon has at most one of these states. The client that controls the vehicle shares
// them.
struct TriggerFiringState : PlainComponent, SharedMarker, TolerantComponentMarker {};
struct IdleState : PlainComponent, SharedMarker, TolerantComponentMarker {};

struct TriggerState {
  static void EnterFiring(IEntity& entity);
  static void EnterIdle(IEntity& entity);
};

/// On a weapon while its vehicle can be driven.
struct FireAllowedMarker : PlainComponent {};

}  // namespace game
