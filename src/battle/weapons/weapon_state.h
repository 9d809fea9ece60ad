#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The last configuration of a weapon to arrive: whatever a weapon needs is added on it.
struct WeaponKindComponent : PlainComponent, SharedMarker {
  std::uint8_t Kind = 0;  // 1 to 11
  FIELDS(PlainComponent, Kind)
};

/// Seconds until the next shot.
struct ShotCooldown : PlainComponent {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
/// 1 and more: the weapon can shoot. Only on weapons that charge.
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
