/*
 * Registers the group components that tie together related battle entities.
 */
#include "model/groups.h"

namespace game {

REGISTER(VehicleGroupComponent);
REGISTER(PlayerGroupComponent);
REGISTER(TeamGroupComponent);
REGISTER(FriendGroupComponent);

}  // namespace game
