/*
 * Waits for the delay in a coroutine and then asks the relauncher to restart.
 */
#include "extras/services/application/delayed_restart.h"

#include "services/application/relauncher.h"

namespace game {

Routine DelayedRestart::RestartAfterDelay() {
  co_await Seconds(static_cast<float>(Delay));
  Relauncher::Restart();
}

}  // namespace game
