/*
 * Registers two components without fields, whose presence alone tells the state.
 */
#include "model/session.h"

namespace game {

REGISTER(SessionComponent);
REGISTER(LobbyComponent);

}  // namespace game
