#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// On the battle's entity.

struct TeamBattleMarker : PlainComponent, SharedMarker {};
struct FreeForAllMarker : PlainComponent, SharedMarker {};
struct ManyPointsMarker : PlainComponent, SharedMarker {};  // sides score often, so a small lead means little

struct BattleTimeComponent : PlainComponent, SharedMarker {
  float Left = 0, ToStart = 0;  // seconds
  FIELDS(PlainComponent, Left, ToStart)
};
/// To the battle: its BattleTimeComponent has changed.
struct BattleTimeChangedEvent : EcsEvent, SharedMarker {};

struct BattleWaitingComponent : PlainComponent, SharedMarker {};  // the battle has not started yet
struct BattleStartedComponent : PlainComponent, SharedMarker {
  GameTime Time;  // when the players can start to drive
  FIELDS(PlainComponent, Time)
};

struct OutcomeDetail {
  std::uint8_t Kind = 0;  // 0: no winner, 1 or 2: the side that has won
  RECORD(Kind)
};
/// On the battle when it is over.
struct OutcomeRecord : PlainComponent, SharedMarker {
  std::uint8_t State = 0;               // 0 and 4: shown in a notice; others: shown in the banner
  std::optional<OutcomeDetail> Detail;  // null if there is no result to show
  FIELDS(PlainComponent, State, Detail)
};

// On the entity of each side.

struct TeamScoreComponent : PlainComponent, SharedMarker {
  std::int32_t Score = 0;
  FIELDS(PlainComponent, Score)
};
/// To the side: its TeamScoreComponent has changed.
struct ScoreChangedEvent : EcsEvent, SharedMarker {};

}  // namespace game
