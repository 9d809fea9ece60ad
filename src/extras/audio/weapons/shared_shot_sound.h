#pragma once

#include "framework/component.h"
#include "services/scene/one_shot_sound.h"

namespace game {

/// Plays a sound, unless a throttled sound was played in the last half second.
class ThrottledOneShot : public OneShotSound {
 public:
  FIELDS(OneShotSound)
  static bool TryPlay(const Ref<GameObject>& prefab) { return TryPlayThrottled(prefab, 1, 0.5f); }
};
/// On a weapon: the sound that all weapons of its vehicle share for their shots.
struct OneShotPrefabComponent : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};

}  // namespace game
