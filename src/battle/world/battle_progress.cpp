/*
 * Registers the components and events for a battle's mode, time, start, outcome and scores; there
 * is no logic here.
 */
#include "battle/world/battle_progress.h"

namespace game {

REGISTER(TeamBattleMarker);
REGISTER(FreeForAllMarker);
REGISTER(ManyPointsMarker);
REGISTER(BattleTimeComponent);
REGISTER(BattleTimeChangedEvent);
REGISTER(BattleWaitingComponent);
REGISTER(BattleStartedComponent);
REGISTER(OutcomeRecord);
REGISTER(TeamScoreComponent);
REGISTER(ScoreChangedEvent);

}  // namespace game
