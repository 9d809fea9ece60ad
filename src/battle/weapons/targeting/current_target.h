#pragma once

#include "battle/weapons/hits/hit_snapshot.h"
#include "battle/weapons/hits/target_hit.h"
#include "framework/component.h"
#include "framework/engine/event_builder.h"

namespace game {

/// On a weapon while it has a target.
struct CurrentTarget : PlainComponent {
  std::optional<HitSnapshot> Target;
  std::optional<StaticHit> Surface;
  FIELDS(PlainComponent, Target, Surface)
};
/// The result of the weapon's last targeting pass.
struct LatestTargetResult : PlainComponent {
  std::optional<HitSnapshot> Target;
  std::optional<StaticHit> Surface;
  FIELDS(PlainComponent, Target, Surface)
};
/// The last announced target of the weapon.
struct TargetTracking : PlainComponent {
  float LastSentTime = 0, LastCheckTime = 0;  // seconds
  std::optional<HitSnapshot> Target;
  std::optional<StaticHit> Surface;
  FIELDS(PlainComponent, LastSentTime, LastCheckTime, Target, Surface)

  ScheduledEvent Scan;
};
/// The index of the ray that `TargetSelection` chose in the weapon's last targeting pass with a target.
struct TrackedResult : PlainComponent {
  std::optional<int> BestIndex;
  FIELDS(PlainComponent, BestIndex)
};
/// To the weapon: its current target has moved.
struct TargetUpdateEvent : EcsEvent {
  std::optional<HitSnapshot> Target;
  std::optional<StaticHit> Surface;
  FIELDS(EcsEvent, Target, Surface)
};
/// On a weapon that aims automatically: the target that it follows.
struct TargetLock : PlainComponent {
  std::shared_ptr<IEntity> Target, Owner;
  FIELDS(PlainComponent, Target, Owner)
};

}  // namespace game
