#pragma once

#include "audio/players/sound_player.h"
#include "framework/component.h"

namespace game {

/// On the turret of a weapon with a current target: a sound at the point that the weapon hits.
struct PositionedLoopSound : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  Ref<AudioClip> ClipA, ClipB;  // on a target, and on any other surface
  FIELDS(Behaviour, Prefab, ClipA, ClipB)

  Ref<SoundPlayer> Player;
  bool UsingA = false;
};

}  // namespace game
