#include "fx/beams/effect_companion.h"

namespace game {

REGISTER(EffectCompanion);

}  // namespace game
