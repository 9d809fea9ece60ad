/*
 * Keeps the current presence pointer, which may be null and is never deleted here.
 */
#include "model/battle/battle_presence.h"

namespace game {

static PerRun<IBattlePresence*> current;

IBattlePresence* IBattlePresence::Current() { return *current; }
void IBattlePresence::SetCurrent(IBattlePresence* presence) { *current = presence; }

}  // namespace game
