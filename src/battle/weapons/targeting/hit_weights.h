#pragma once

#include "battle/weapons/targeting/targeting_data.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Asks a hit entity how much more a hit on it is worth. Sent to it and to the weapon.
struct HitWeightQuery : EcsEvent {
  float Value = 0;
  FIELDS(EcsEvent, Value)
};
/// On targets that are worth more, or less.
struct TargetPriorityValue : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

/// A ray of a pass met an entity. Sent to it and to the weapon.
struct TargetHitNotice : EcsEvent {
  TargetHit* Hit = nullptr;
  std::int64_t Source = 0;  // the weapon's side
};

}  // namespace game
