#pragma once

#include <string>
#include <vector>

#include "platform/core/vector.h"

namespace platform {

struct SoundBook;

/// One source at this moment, as plain values.
struct HeardSound {
  int Source = 0;
  unsigned Start = 0;  // of this source: each is heard anew
  std::string Clip = {};
  double Time = 0;   // seconds into the clip
  double Delay = 0;  // seconds until it begins
  bool Loops = false;
  float Gain = 1, Pitch = 1;
  float HighestTone = 24000;  // Hz
  Vector3 Direction = {};     // as the camera sees it, which looks along -z; zero: from everywhere
};

/// What an echo comes back from. Gains are amplitudes.
struct EchoWalls {
  float HighGain = 1, DecaySeconds = 1, HighDecay = 0.5f;
  float EarlyGain = 0, EarlyDelay = 0, LateGain = 1, LateDelay = 0;
  float Diffusion = 1, Density = 1;
  bool operator==(const EchoWalls&) const = default;
};
/// Of all that has a place.
struct HeardEcho {
  float Gain = 0;
  EchoWalls Walls = {};
};

/// What is heard: the loudest ones, as many as the settings allow, at most as many as an ear can tell apart.
struct SoundList {
  static constexpr int Most = 64;
  static constexpr float Softest = 0.001f;        // gain that nobody hears
  static constexpr float FullDistance = 10;       // metres, up to which a sound keeps its loudness
  static constexpr float FurthestDistance = 400;  // metres, from which on it gets no softer
  static constexpr float FirstVolume = 0.6f;      // of a player who has not touched the settings
  std::vector<HeardSound> Sounds;
  HeardEcho Echo = {};
};

/// The sources that play now, heard from the main camera.
SoundList HeardSounds(const SoundBook& book);

}  // namespace platform
