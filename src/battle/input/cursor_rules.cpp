#include "battle/input/cursor_rules.h"

namespace game {

REGISTER(CursorLockSetting);

}  // namespace game
