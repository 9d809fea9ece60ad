#pragma once

#include "framework/component.h"

namespace game {

/// On the list of keys: lines that are visible only for some guns.
class GunKeys : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Tilt;   // for guns that can be raised and lowered
  Ref<GameObject> Sight;  // for guns with a sight
  FIELDS(Behaviour, Tilt, Sight)
};

}  // namespace game
