#pragma once

#include <array>
#include <string_view>

namespace game {

/// Texts and numbers that systems for the looks of a battle share.
struct SceneConstants {
  // Tag of walls that make no sound when a vehicle hits them.
  static constexpr std::string_view ObjectTag = "Silent";
  static constexpr std::string_view EffectsRootName = "Effects";  // parent object of all effects
  static constexpr std::string_view ColorPropertyName = "_FadeProgress";
  static constexpr float FullValue = 1, ZeroValue = 0, HalfValue = 0.5f;

  /// Values for the key of KeyedFlagEvent: 0 materials and visibility, 1 fades, 2 to 4 sweeps, 5 animations.
  static constexpr std::array<std::string_view, 6> EffectKeys{"Material",    "Fade",       "FirstSweep",
                                                              "SecondSweep", "ThirdSweep", "Animation"};
};

}  // namespace game
