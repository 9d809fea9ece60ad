#include "battle/hud/slots/slot_use.h"

namespace game {

REGISTER(SlotUseRequest);

}  // namespace game
