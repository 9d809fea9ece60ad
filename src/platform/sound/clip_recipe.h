#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// A value that can change during a sound, at a constant ratio: "900>120".
struct ClipGlide {
  double From = 0, To = 0;
  bool IsSteady() const { return From == To; }
  double At(double share) const;
};

/// One layer of a clip: "noise low 900>250 rise 0.004".
struct ClipLayer {
  std::string Kind;
  std::map<std::string, std::vector<ClipGlide>, std::less<>> Words;  // the values behind each word, including the kind

  bool Has(std::string_view word) const { return Words.contains(word); }
  ClipGlide Glide(std::string_view word, double otherwise = 0, std::size_t place = 0) const;
  double Number(std::string_view word, double otherwise = 0, std::size_t place = 0) const {
    return Glide(word, otherwise, place).From;
  }
};

/// How a clip is synthesised. The game has no recordings.
struct ClipRecipe {
  std::string Name;
  double Seconds = 1;
  double Level = -23;  // loudness of its loudest 0.4 s, in LUFS
  double Room = 0;     // share of the echo
  std::string Chance;  // seed of the random numbers; clips with equal seeds fit together
  bool Loops = false;
  bool IsWide = false;                           // stereo
  std::vector<std::vector<double>> Chords = {};  // keys in semitones: 69 is A with 440 Hz
  std::vector<ClipLayer> Layers = {};
};

/// The volume and filter of a mixer in one of its snapshots.
struct SnapshotSound {
  float Decibels = 0;
  float HighestTone = 24000;  // Hz
};

/// All sounds of a game as text, with a line for each clip and each snapshot.
///
///     snapshot Held -6 900
///     Crash 1.5 level -21; metal 150 fall 0.6 gain -8; noise low 1300>200 fall 0.35
struct SoundBook {
  std::map<std::string, ClipRecipe, std::less<>> Clips;
  std::map<std::string, SnapshotSound, std::less<>> Snapshots;

  static SoundBook Read(std::string_view text);  // throws FormatError
};

}  // namespace platform
