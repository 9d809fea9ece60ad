#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On a vehicle: stats that bonuses can raise during a battle. When a maximum rises, the current value keeps its share.

struct ArmourStat : PlainComponent {
  std::int64_t Source = 0;
  float Max = 0;
  std::int32_t Current = 0;
  FIELDS(PlainComponent, Source, Max, Current)
};
struct MobilityStat : PlainComponent {
  std::int64_t Source = 0;
  float Speed = 0, Acceleration = 0, TurnSpeed = 0;
  FIELDS(PlainComponent, Source, Speed, Acceleration, TurnSpeed)
};
struct SupplyStat : PlainComponent {
  std::int64_t Source = 0;
  float FirstMax = 0, SecondMax = 0;
  std::int32_t FirstCurrent = 0, SecondCurrent = 0;
  FIELDS(PlainComponent, Source, FirstMax, SecondMax, FirstCurrent, SecondCurrent)
};
struct BonusCountStat : PlainComponent {};
struct BonusTimeStat : PlainComponent {};

// On a bonus in the vehicle's group: the amounts that it adds.
struct ArmourBonus : PlainComponent, SharedMarker {
  float Delta = 0;
  FIELDS(PlainComponent, Delta)
};
struct MobilityBonus : PlainComponent, SharedMarker {
  float Speed = 0, Acceleration = 0, TurnSpeed = 0;
  FIELDS(PlainComponent, Speed, Acceleration, TurnSpeed)
};
struct SupplyBonus : PlainComponent, SharedMarker {
  float First = 0, Second = 0;
  FIELDS(PlainComponent, First, Second)
};

struct StatsFrozenMarker : PlainComponent, SharedMarker {};  // the vehicle ignores bonuses
struct StatsChangedMarker : PlainComponent {};

struct ScaledStats {
  /// Returns the current value that keeps its share of the new maximum.
  static std::int32_t Scaled(std::int32_t current, float oldMax, float newMax);
};

}  // namespace game
