#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On a vehicle's model: the sounds of landing and of hitting something. Strengths are squared speeds in m/s.
struct ImpactSoundSettings : Behaviour, IComponent {
  Ref<AudioSource> BaseSound;  // plays the clips one after the other
  std::vector<Ref<AudioClip>> Clips;
  Ref<AudioSource> AltSound;  // for walls, vehicles and hard ground
  float MinStrength = 1, MaxStrength = 64;
  FIELDS(Behaviour, BaseSound, Clips, AltSound, MinStrength, MaxStrength)

  int NextClip = 0;
};

}  // namespace game
