#pragma once

#include "battle/weapons/targeting/targeting_data.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To a hit entity and the weapon: asks how much weight to add to this hit.
struct HitWeightQuery : EcsEvent {
  float Value = 0;
  FIELDS(EcsEvent, Value)
};
/// On targets that weapons prefer (positive) or avoid (negative).
struct TargetPriorityValue : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

/// To the weapon and to an entity that one of its rays has hit.
struct TargetHitNotice : EcsEvent {
  TargetHit* Hit = nullptr;
  std::int64_t Source = 0;  // key of the weapon's side
};

}  // namespace game
