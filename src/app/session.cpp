/*
 * Registers the session and lobby components with the framework.
 */
#include "app/session.h"

namespace game {

REGISTER(SessionComponent);
REGISTER(LobbyComponent);

}  // namespace game
