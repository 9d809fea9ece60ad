/*
 * Registers the components and the kill event that players use.
 */
#include "model/battle/player.h"

namespace game {

REGISTER(NameComponent);
REGISTER(IconComponent);
REGISTER(LocalPlayerComponent);
REGISTER(PlayerKilledEvent);

}  // namespace game
