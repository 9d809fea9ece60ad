#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// A reward that players get for reaching a level.
struct LevelReward {
  std::int32_t Level = 0;
  EntityId Item = 0;
  std::int32_t Count = 0;
  RECORD(Level, Item, Count)
};

/// On the user after a new level: the rewards of the new level, and of all levels.
struct LevelRewardsComponent : PlainComponent, SharedMarker {
  std::int32_t Level = 0;
  std::vector<LevelReward> Gained, All;
  FIELDS(PlainComponent, Level, Gained, All)
};
struct RewardsClosedEvent : EcsEvent {};  // to the user

struct BoostRewardMarker : PlainComponent, SharedMarker {};   // the reward is a number, as in "10 more places"
struct HiddenRewardMarker : PlainComponent, SharedMarker {};  // the reward is not shown

enum class LevelRewardKind { HullPaint, WeaponPaint, Container, Boost, Plain };

struct LevelRewardItems {
  static LevelRewardKind KindOf(const IEntity& item);
  static IEntity* FindShown(EntityId id);  // returns null if the entity is not an item or is hidden
};

}  // namespace game
