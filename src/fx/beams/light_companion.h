#pragma once

#include "platform/core/behaviour.h"
#include "platform/graphics/light.h"

namespace game {

/// Beside a light of an effect: what is switched on and off together with it.
class LightCompanion : public platform::Behaviour {};

}  // namespace game
