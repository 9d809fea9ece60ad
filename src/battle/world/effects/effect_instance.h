#pragma once

#include "framework/event.h"

namespace game {

/// Requests an effect object. `Instance` is set when the event returns. The sender then places and activates the
/// object.
struct EffectInstanceRequest : EcsEvent {
  Ref<GameObject> Prefab;
  float Lifetime = -1;  // seconds after the activation; 0 or less: until it is released
  FIELDS(EcsEvent, Prefab, Lifetime)

  Ref<Transform> Instance;  // null if the prefab cannot be copied; the log has the reason
};

struct EffectInstances {
  static void Release(const Ref<GameObject>& effect);  // does nothing if the effect was already destroyed
};

}  // namespace game
