#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"

namespace game {

/// The material shows whose side an object is on; ghosts of the second side have one of their own.
class TemporaryMaterialSettings : public Behaviour, public IComponent {
 public:
  Ref<Material> MaterialA, MaterialB, MaterialC;
  FIELDS(Behaviour, MaterialA, MaterialB, MaterialC)
};

}  // namespace game
