#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// On the battle.

struct TeamBattleMarker : PlainComponent, SharedMarker {};
struct FreeForAllMarker : PlainComponent, SharedMarker {};
struct ManyPointsMarker : PlainComponent, SharedMarker {};  // sides score often, so a lead means less

struct BattleTimeComponent : PlainComponent, SharedMarker {
  float Left = 0, ToStart = 0;  // seconds
  FIELDS(PlainComponent, Left, ToStart)
};
/// Its BattleTimeComponent has new values.
struct BattleTimeChangedEvent : EcsEvent, SharedMarker {};

struct BattleWaitingComponent : PlainComponent, SharedMarker {};  // the vehicles stand ready
struct BattleStartedComponent : PlainComponent, SharedMarker {
  GameTime Time;  // at which they drive
  FIELDS(PlainComponent, Time)
};

struct OutcomeDetail {
  std::uint8_t Kind = 0;  // 0 nobody won, 1 and 2 the side that did
  RECORD(Kind)
};
/// The battle is over.
struct OutcomeRecord : PlainComponent, SharedMarker {
  std::uint8_t State = 0;               // 0 and 4: a notice tells it, otherwise the banner
  std::optional<OutcomeDetail> Detail;  // none: the end has no result to tell
  FIELDS(PlainComponent, State, Detail)
};

// On each side.

struct TeamScoreComponent : PlainComponent, SharedMarker {
  std::int32_t Score = 0;
  FIELDS(PlainComponent, Score)
};
/// Its TeamScoreComponent has a new value.
struct ScoreChangedEvent : EcsEvent, SharedMarker {};

}  // namespace game
