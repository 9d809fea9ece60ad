#pragma once

#include "framework/component.h"

namespace game {

// What the weapons of the player's vehicle know of him and of it.

/// While the player holds the turret where it is.
struct ActionHeldMarker : PlainComponent {};
// Each has one of these: whether its vehicle touches others.
struct SolidWeaponMarker : PlainComponent {};
struct GhostWeaponMarker : PlainComponent {};

}  // namespace game
