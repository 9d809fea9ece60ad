#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/core/game_object.h"
#include "platform/core/ref.h"
#include "platform/machine/input.h"

namespace game {

/// Activates and deactivates an object with a key.
class KeyToggle : public Behaviour {
 public:
  KeyCode Key = KeyCode::None;
  Ref<GameObject> Target;
  FIELDS(Behaviour, Key, Target)

  void Update() override;
};

}  // namespace game
