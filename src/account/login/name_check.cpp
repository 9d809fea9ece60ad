/*
 * Registers the four events of a name check.
 */
#include "account/login/name_check.h"

namespace game {

REGISTER(NameCheckEvent);
REGISTER(NameTakenEvent);
REGISTER(NameFreeEvent);
REGISTER(NameRejectedEvent);

}  // namespace game
