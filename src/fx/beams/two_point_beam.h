#pragma once

#include "framework/component.h"

namespace game {

/// On weapons whose shots are straight beams. Both prefabs have a LayeredLineBeam.
class TwoPointBeamSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> MiddlePrefab, EndPrefab;
  FIELDS(Behaviour, MiddlePrefab, EndPrefab)
};

}  // namespace game
