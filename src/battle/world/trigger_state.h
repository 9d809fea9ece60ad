#pragma once

#include "framework/entity.h"

namespace game {

// Whether a trigger is held; an entity has at most one of these.
struct TriggerFiringState : PlainComponent {};
struct IdleState : PlainComponent {};

struct TriggerState {
  static void EnterFiring(IEntity& entity);
  static void EnterIdle(IEntity& entity);
};

/// On a weapon while its vehicle can be driven.
struct FireAllowedMarker : PlainComponent {};
/// On a weapon while the player holds the turret where it is.
struct ActionHeldMarker : PlainComponent {};

}  // namespace game
