#pragma once

#include <cstdint>
#include <stop_token>
#include <vector>

namespace platform {

struct ClipRecipe;

/// A finished clip. Its sides take turns.
struct ClipSamples {
  static constexpr int Rate = 24000;  // a second
  int Sides = 1;
  std::vector<std::int16_t> Values = {};
};

/// The same on every machine. Takes up to a second for music, and returns early, with anything, when it is stopped.
ClipSamples MakeClip(const ClipRecipe& recipe, const std::stop_token& stop = {});

/// Of the loudest 0.4 s, as an ear weighs it, in LUFS.
double LoudnessOf(const ClipSamples& clip);

}  // namespace platform
