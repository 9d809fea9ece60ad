#pragma once

#include <span>

#include "platform/core/behaviour.h"

namespace platform {

/// Changes the sound of the source on the same object, while the source plays and the behaviour is enabled.
struct SoundFilter {
  virtual ~SoundFilter() = default;
  // The samples of all channels are interleaved.
  virtual void OnAudioFilterRead(std::span<float> samples, int channels) = 0;
};

class AudioReverbFilter : public EngineBehaviour {
 public:
  float DryLevel = 0, Room = 0, RoomHF = 0, RoomLF = 0;  // levels are in hundredths of a decibel
  float DecayTime = 1, DecayHFRatio = 0.5f;
  float ReflectionsLevel = -10000, ReflectionsDelay = 0, ReverbLevel = 0, ReverbDelay = 0.04f;
  float HfReference = 5000, LfReference = 250, Diffusion = 100, Density = 100;
  FIELDS(EngineBehaviour, DryLevel, Room, RoomHF, RoomLF, DecayTime, DecayHFRatio, ReflectionsLevel, ReflectionsDelay,
         ReverbLevel, ReverbDelay, HfReference, LfReference, Diffusion, Density)
};

}  // namespace platform
