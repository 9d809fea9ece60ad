#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"

namespace game {

/// Materials that show the side of an object. Ghosts of the second side have their own material.
class TemporaryMaterialSettings : public Behaviour, public IComponent {
 public:
  Ref<Material> MaterialA, MaterialB, MaterialC;
  FIELDS(Behaviour, MaterialA, MaterialB, MaterialC)
};

}  // namespace game
