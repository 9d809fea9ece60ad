#pragma once

#include "audio/players/sound_player.h"
#include "framework/component.h"

namespace game {

/// On the turret of a weapon with a current target: a sound that stands where the weapon works.
struct PositionedLoopSound : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  Ref<AudioClip> ClipA, ClipB;  // on a target, and on anything else
  FIELDS(Behaviour, Prefab, ClipA, ClipB)

  Ref<SoundPlayer> Player;
  bool UsingA = false;
};

}  // namespace game
