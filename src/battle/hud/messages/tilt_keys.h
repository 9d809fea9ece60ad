#pragma once

#include "framework/component.h"

namespace game {

/// On the list of keys: a line that is visible only for guns that can be raised and lowered.
class TiltKeys : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Line;
  FIELDS(Behaviour, Line)
};

}  // namespace game
