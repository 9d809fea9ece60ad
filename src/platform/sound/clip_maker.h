#pragma once

#include <cstdint>
#include <stop_token>
#include <vector>

namespace platform {

struct ClipRecipe;

/// A finished clip. The samples of its channels are interleaved.
struct ClipSamples {
  static constexpr int Rate = 24000;  // samples per second
  int Sides = 1;
  std::vector<std::int16_t> Values = {};
};

/// Gives the same result on every machine. Takes up to a second for music. If stopped, it returns early with an
/// incomplete clip.
ClipSamples MakeClip(const ClipRecipe& recipe, const std::stop_token& stop = {});

/// Returns the loudness of the loudest 0.4 s, in LUFS.
double LoudnessOf(const ClipSamples& clip);

}  // namespace platform
