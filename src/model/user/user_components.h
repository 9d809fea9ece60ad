#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// What the server tells of a player: on the entity of the person at this machine, names also on others.

struct NameTextComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};
struct PointsComponent : PlainComponent, SharedMarker {
  std::int64_t Points = 0;
  FIELDS(PlainComponent, Points)
};
struct LevelTableComponent : PlainComponent, SharedMarker {
  std::vector<std::int32_t> Thresholds;  // of points, ascending
  FIELDS(PlainComponent, Thresholds)
};
struct PrimaryBalanceComponent : PlainComponent, SharedMarker {
  std::int64_t Amount = 0;
  FIELDS(PlainComponent, Amount)
};
struct SecondaryBalanceComponent : PlainComponent, SharedMarker {
  std::int64_t Amount = 0;
  FIELDS(PlainComponent, Amount)
};

/// The region that the player has chosen.
struct UserRegionComponent : PlainComponent, SharedMarker {
  std::string Region;
  FIELDS(PlainComponent, Region)
};
struct UserRegionEvent : EcsEvent, SharedMarker {  // to the server
  std::string Region;
  FIELDS(EcsEvent, Region)
};

struct BalanceChangedEvent : EcsEvent, SharedMarker {};
struct LevelChangedEvent : EcsEvent, SharedMarker {};
struct LobbyReadyEvent : EcsEvent, SharedMarker {};  // after the whole account

}  // namespace game
