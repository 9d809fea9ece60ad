#pragma once

#include <array>
#include <string_view>

namespace game {

/// Texts and numbers that the systems of the battle's look share.
struct SceneConstants {
  static constexpr std::string_view ObjectTag = "Silent";         // walls that crashes are not heard against
  static constexpr std::string_view EffectsRootName = "Effects";  // effects are placed below it
  static constexpr std::string_view ColorPropertyName = "_FadeProgress";
  static constexpr float FullValue = 1, ZeroValue = 0, HalfValue = 0.5f;

  /// What KeyedFlagEvent is about: 0 materials and visibility, 1 fades, 2 to 4 sweeps, 5 animations.
  static constexpr std::array<std::string_view, 6> EffectKeys{"Material",    "Fade",       "FirstSweep",
                                                              "SecondSweep", "ThirdSweep", "Animation"};
};

}  // namespace game
