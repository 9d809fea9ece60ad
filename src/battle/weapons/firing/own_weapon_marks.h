#pragma once

#include "framework/component.h"

namespace game {

// Markers on the weapons of the player's own vehicle.

/// While the player holds the turret in place.
struct ActionHeldMarker : PlainComponent {};
// Each weapon has one of these two markers: its vehicle is solid, or still a ghost.
struct SolidWeaponMarker : PlainComponent {};
struct GhostWeaponMarker : PlainComponent {};

}  // namespace game
