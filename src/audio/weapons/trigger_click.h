#pragma once

#include "audio/players/tracked_sound.h"
#include "framework/component.h"

namespace game {

/// On a turret: what the player hears when he pulls the trigger in vain.
struct TriggerClickSettings : Behaviour, IComponent {
  Ref<TrackedSound> Prefab;  // with a disabled fade beside it
  FIELDS(Behaviour, Prefab)

  Ref<TrackedSound> Last;
};

}  // namespace game
