#pragma once

#include "audio/players/tracked_sound.h"
#include "framework/component.h"

namespace game {

/// On a turret: the sound that the player hears when the weapon cannot fire.
struct TriggerClickSettings : Behaviour, IComponent {
  Ref<TrackedSound> Prefab;  // also has a VolumeFadeOut, which is disabled
  FIELDS(Behaviour, Prefab)

  Ref<TrackedSound> Last;
};

}  // namespace game
