/*
 * Keeps the one shared slot through which the client settings are read and replaced.
 */
#include "net/downloads/client_settings.h"

namespace game {

static PerRun<std::shared_ptr<ClientSettings>> current;

std::shared_ptr<ClientSettings>& ClientSettings::Current() { return current; }

}  // namespace game
