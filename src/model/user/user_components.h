#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Data of a player from the server. Most are on the user of this machine only; names are also on other users.

struct NameTextComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};
struct PointsComponent : PlainComponent, SharedMarker {
  std::int64_t Points = 0;
  FIELDS(PlainComponent, Points)
};
struct LevelTableComponent : PlainComponent, SharedMarker {
  std::vector<std::int32_t> Thresholds;  // points at which each level starts, ascending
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

/// The region that the player has selected.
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
struct LobbyReadyEvent : EcsEvent, SharedMarker {};  // sent after the whole account was shared

}  // namespace game
