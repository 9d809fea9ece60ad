/*
 * Registers the weapon components that carry `SharedMarker`; `ShotCooldown`, which lacks it, is
 * not among them.
 */
#include "model/vehicle/weapon_state.h"

namespace game {

REGISTER(WeaponKindComponent);
REGISTER(WeaponReadiness);
REGISTER(WeaponGaugeValue);
REGISTER(WeaponGaugeLimit);

}  // namespace game
