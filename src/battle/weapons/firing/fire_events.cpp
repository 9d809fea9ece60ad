#include "battle/weapons/firing/fire_events.h"

namespace game {

REGISTER(BarrelDirectionEvent);
REGISTER(MuzzleIndexEvent);

}  // namespace game
