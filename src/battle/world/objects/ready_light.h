#pragma once

#include "framework/component.h"

namespace game {

/// On a module or a weapon with a store: the object that shows, and lets hear, that enough for a use is in it.
struct MountedObjectComponent : PlainComponent {
  Ref<GameObject> Instance;
  FIELDS(PlainComponent, Instance)
};

}  // namespace game
