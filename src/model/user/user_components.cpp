/*
 * Registers the account data of a player, such as name, points and balances, and the events that
 * accompany it.
 */
#include "model/user/user_components.h"

namespace game {

REGISTER(NameTextComponent);
REGISTER(PointsComponent);
REGISTER(LevelTableComponent);
REGISTER(PrimaryBalanceComponent);
REGISTER(SecondaryBalanceComponent);
REGISTER(UserRegionComponent);
REGISTER(UserRegionEvent);
REGISTER(BalanceChangedEvent);
REGISTER(LevelChangedEvent);
REGISTER(LobbyReadyEvent);

}  // namespace game
