#pragma once

#include "framework/component.h"

namespace game {

/// On the list of keys: a line that only the players of guns which tilt need.
class TiltKeys : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Line;
  FIELDS(Behaviour, Line)
};

}  // namespace game
