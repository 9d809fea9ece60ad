#pragma once

#include "framework/component.h"

namespace game {

/// On a module or weapon with a ChargePool: an object whose light and sound show that there is enough charge for a use.
struct MountedObjectComponent : PlainComponent {
  Ref<GameObject> Instance;
  FIELDS(PlainComponent, Instance)
};

}  // namespace game
