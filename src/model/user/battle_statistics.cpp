/*
 * Registers a player's statistics and rating, the side scores and the battle count.
 */
#include "model/user/battle_statistics.h"

namespace game {

REGISTER(NamedStatisticsComponent);
REGISTER(RatingComponent);
REGISTER(TopRatedMarker);
REGISTER(SideScoresComponent);
REGISTER(BattleCountEvent);

}  // namespace game
