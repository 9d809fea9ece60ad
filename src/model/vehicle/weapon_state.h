#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The kind of a weapon. The server adds this component last, and its arrival starts the set-up of the weapon.
struct WeaponKindComponent : PlainComponent, SharedMarker {
  std::uint8_t Kind = 0;  // 1 to 11
  FIELDS(PlainComponent, Kind)
};

/// Seconds until the next shot.
struct ShotCooldown : PlainComponent {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
/// On a weapon that charges before each shot. The weapon can fire when the value is at least 1.
struct WeaponReadiness : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

// A weapon with a gauge does not fire while the value is above the limit.
struct WeaponGaugeValue : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct WeaponGaugeLimit : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

}  // namespace game
