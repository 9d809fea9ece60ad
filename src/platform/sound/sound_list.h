#pragma once

#include <string>
#include <vector>

#include "platform/core/vector.h"

namespace platform {

struct SoundBook;

/// One audible source as plain values.
struct HeardSound {
  int Source = 0;
  unsigned Start = 0;  // number of this source's start: a new number restarts the sound
  std::string Clip = {};
  double Time = 0;   // seconds into the clip
  double Delay = 0;  // seconds until it begins
  bool Loops = false;
  float Gain = 1, Pitch = 1;
  float HighestTone = 24000;  // Hz
  Vector3 Direction = {};     // in camera space, which looks along -z; zero for sounds without a position
};

/// The properties of the surroundings that reflect an echo. Gains are amplitudes.
struct EchoWalls {
  float HighGain = 1, DecaySeconds = 1, HighDecay = 0.5f;
  float EarlyGain = 0, EarlyDelay = 0, LateGain = 1, LateDelay = 0;
  float Diffusion = 1, Density = 1;
  bool operator==(const EchoWalls&) const = default;
};
/// The echo of all sounds that have a position.
struct HeardEcho {
  float Gain = 0;
  EchoWalls Walls = {};
};

/// The loudest sounds: at most as many as the settings allow, and as an ear can distinguish.
struct SoundList {
  static constexpr int MostSounds = 64;
  static constexpr float Softest = 0.001f;        // inaudible below this gain
  static constexpr float FullDistance = 10;       // metres; closer sounds have their full volume
  static constexpr float FurthestDistance = 400;  // metres; farther sounds do not get quieter
  static constexpr float FirstVolume = 0.6f;      // default volume
  std::vector<HeardSound> Sounds;
  HeardEcho Echo = {};
};

/// Returns what the main camera hears now. Without a main camera, uses the place of the last one.
SoundList HeardSounds(const SoundBook& book);

}  // namespace platform
