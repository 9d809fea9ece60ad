#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/core/game_object.h"

namespace game {

/// Holds two buttons that are enabled and disabled together.
class PairedButtons : public Behaviour {
 public:
  Ref<GameObject> First, Second;
  FIELDS(Behaviour, First, Second)
};

}  // namespace game
