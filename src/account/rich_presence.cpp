#include "account/rich_presence.h"

namespace game {

RichPresence& RichPresence::Instance() {
  static PerRun<RichPresence> instance;
  return instance;
}

// There is no such program on this machine.
void RichPresence::Start() {}
void RichPresence::RunCallbacks() {}
void RichPresence::Shutdown() { Started = false; }

}  // namespace game
