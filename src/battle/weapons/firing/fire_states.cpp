/*
 * Registers the components that configure held triggers, and two weapon flags.
 */
#include "battle/weapons/firing/fire_states.h"

namespace game {

REGISTER(HoldLevels);
REGISTER(ShotHold);
REGISTER(ReleasePoint);
REGISTER(TimedHold);
REGISTER(FireBlocked);
REGISTER(FireNoticesEnabled);

}  // namespace game
