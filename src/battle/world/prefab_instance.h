#pragma once

#include "framework/event.h"

namespace game {

/// A clone that waits, still inactive, for its entity.
struct InstanceReadyEvent : EcsEvent {
  Ref<GameObject> Instance;
  FIELDS(EcsEvent, Instance)
};

}  // namespace game
