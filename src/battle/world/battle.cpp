#include "battle/world/battle.h"

namespace game {

REGISTER(BattleComponent);

}  // namespace game
