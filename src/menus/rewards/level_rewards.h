#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// What a level brings.
struct LevelReward {
  std::int32_t Level = 0;
  EntityId Item = 0;
  std::int32_t Count = 0;
  RECORD(Level, Item, Count)
};

/// On the user after a new level: what it brings, and what all levels bring.
struct LevelRewardsComponent : PlainComponent, SharedMarker {
  std::int32_t Level = 0;
  std::vector<LevelReward> Gained, All;
  FIELDS(PlainComponent, Level, Gained, All)
};
struct RewardsClosedEvent : EcsEvent {};  // to the user

struct BoostRewardMarker : PlainComponent, SharedMarker {};   // the reward is a number, as in "10 more places"
struct HiddenRewardMarker : PlainComponent, SharedMarker {};  // it is not shown

enum class LevelRewardKind { HullPaint, WeaponPaint, Container, Boost, Plain };

struct LevelRewardItems {
  static LevelRewardKind KindOf(const IEntity& item);
  static IEntity* FindShown(EntityId id);  // none for what is no item, and for what is not to be shown
};

}  // namespace game
