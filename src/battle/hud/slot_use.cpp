#include "battle/hud/slot_use.h"

namespace game {

REGISTER(SlotUseRequest);

}  // namespace game
