#pragma once

#include "framework/event.h"

namespace game {

/// Asks for an effect object. It is there when the sending returns; the sender places it, then activates it.
struct EffectInstanceRequest : EcsEvent {
  Ref<GameObject> Prefab;
  float Lifetime = -1;  // seconds from its activation; 0 and below: until it is released
  FIELDS(EcsEvent, Prefab, Lifetime)

  Ref<Transform> Instance;  // none when the prefab cannot be copied, which the log tells
};

struct EffectInstances {
  static void Release(const Ref<GameObject>& effect);  // nothing for one that is gone already
};

}  // namespace game
