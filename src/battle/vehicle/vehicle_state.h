#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// What state a vehicle is in. The server decides.

struct DriveInputComponent : PlainComponent, SharedMarker {};      // the person at this machine drives it
struct ControlEnabledComponent : PlainComponent, SharedMarker {};  // its input reaches the physics
struct GhostComponent : PlainComponent, SharedMarker {};           // it has just appeared and touches nobody yet
struct DestroyedComponent : PlainComponent, SharedMarker {};
struct CollidableVehicleComponent : PlainComponent, SharedMarker {};  // others push it and are pushed by it

struct HealthComponent : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct HealthRangeComponent : PlainComponent, SharedMarker {
  float Value = 0;  // of full health
  FIELDS(PlainComponent, Value)
};
/// Its HealthComponent has a new value.
struct HealthChangedEvent : EcsEvent, SharedMarker {};

/// The hull was thrown up by its end, or by a blast of its own.
struct VehicleExplodedEvent : EcsEvent {};

}  // namespace game
