#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On a vehicle's model: how it sounds when it lands or hits something. Strengths are squares of speeds in m/s.
struct ImpactSoundSettings : Behaviour, IComponent {
  Ref<AudioSource> BaseSound;         // plays the clips in turn
  std::vector<Ref<AudioClip>> Clips;  //
  Ref<AudioSource> AltSound;          // walls, vehicles and hard ground
  float MinStrength = 1, MaxStrength = 64;
  FIELDS(Behaviour, BaseSound, Clips, AltSound, MinStrength, MaxStrength)

  int NextClip = 0;
};

}  // namespace game
