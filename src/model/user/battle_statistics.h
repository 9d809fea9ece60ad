#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct NamedStatisticsComponent : PlainComponent, SharedMarker {
  static constexpr std::string_view Victories = "victories", Defeats = "defeats", Kills = "kills", Deaths = "deaths";

  OrderedMap<std::string, std::int64_t> Values;
  FIELDS(PlainComponent, Values)

  std::int64_t operator[](std::string_view key) const {
    const std::int64_t* value = Values.Find(key);
    return value ? *value : 0;
  }
};

struct RatingComponent : PlainComponent, SharedMarker {
  double Rating = 0;
  std::int64_t Place = 0;
  std::string IconKey;  // icon of the league
  FIELDS(PlainComponent, Rating, Place, IconKey)
};

struct TopRatedMarker : PlainComponent, SharedMarker {};

/// Scores of the players on each side in the user's last battle.
struct SideScoresComponent : PlainComponent, SharedMarker {
  OrderedMap<EntityId, std::int64_t> First, Second;
  FIELDS(PlainComponent, First, Second)
};

/// From the server: the number of battles that a player has fought.
struct BattleCountEvent : EcsEvent, SharedMarker {
  EntityId Id = 0;
  std::int32_t Value = 0;
  FIELDS(EcsEvent, Id, Value)
};

}  // namespace game
