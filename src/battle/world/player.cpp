#include "battle/world/player.h"

namespace game {

REGISTER(NameComponent);
REGISTER(LocalPlayerComponent);

}  // namespace game
