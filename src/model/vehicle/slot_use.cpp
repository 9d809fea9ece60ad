#include "model/vehicle/slot_use.h"

namespace game {

REGISTER(SlotUseRequest);

}  // namespace game
