#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// The state of a vehicle, set by the server.

struct DriveInputComponent : PlainComponent, SharedMarker {};      // the player's own vehicle
struct ControlEnabledComponent : PlainComponent, SharedMarker {};  // the vehicle reacts to its driver's input
// The vehicle has just appeared: others can drive through it.
struct GhostComponent : PlainComponent, SharedMarker {};
struct DestroyedComponent : PlainComponent, SharedMarker {};
struct CollidableVehicleComponent : PlainComponent, SharedMarker {};  // pushes other vehicles, and can be pushed

struct HealthComponent : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct HealthRangeComponent : PlainComponent, SharedMarker {
  float Value = 0;  // full health
  FIELDS(PlainComponent, Value)
};
/// To the vehicle: its HealthComponent has changed.
struct HealthChangedEvent : EcsEvent, SharedMarker {};

/// To a vehicle that was destroyed, or that has used its blast module.
struct VehicleExplodedEvent : EcsEvent {};

}  // namespace game
