#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Whether a trigger is held; an entity has at most one of these. The machine that drives the vehicle tells the others.
struct TriggerFiringState : PlainComponent, SharedMarker, TolerantComponentMarker {};
struct IdleState : PlainComponent, SharedMarker, TolerantComponentMarker {};

struct TriggerState {
  static void EnterFiring(IEntity& entity);
  static void EnterIdle(IEntity& entity);
};

/// On a weapon while its vehicle can be driven.
struct FireAllowedMarker : PlainComponent {};

/// To a weapon that aims at one target at most. InvalidOperationError for several, and for another than itself.
struct SingleTargetCheck : EcsEvent {
  std::vector<std::shared_ptr<IEntity>> Targets;
  FIELDS(EcsEvent, Targets)
};

}  // namespace game
