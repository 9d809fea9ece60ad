/*
 * Registers the vehicle state types that carry SharedMarker; VehicleExplodedEvent has none and is
 * not listed.
 */
#include "battle/vehicle/vehicle_state.h"

namespace game {

REGISTER(DriveInputComponent);
REGISTER(ControlEnabledComponent);
REGISTER(GhostComponent);
REGISTER(DestroyedComponent);
REGISTER(CollidableVehicleComponent);
REGISTER(HealthComponent);
REGISTER(HealthRangeComponent);
REGISTER(HealthChangedEvent);

}  // namespace game
