#pragma once

#include <string>
#include <vector>

#include "platform/core/per_run.h"

namespace platform {

/// Holds the quality settings. SetQualityLevel only stores the level; other code changes the settings for this level.
struct QualitySettings {
  static std::vector<std::string> Names();
  static void SetNames(std::vector<std::string> names);
  static int GetQualityLevel();
  static void SetQualityLevel(int level, bool applyExpensiveChanges = true);

  static inline PerRun<int> Shadows = 2;           // 0 none, 1 hard, 2 all
  static inline PerRun<int> ShadowResolution = 2;  // 0 low to 3 very high
  static inline PerRun<int> ShadowProjection = 1;  // 1 stable
  static inline PerRun<float> ShadowDistance = 150;
  static inline PerRun<float> ShadowNearPlaneOffset = 2;
  static inline PerRun<int> ShadowCascades = 4;
  static inline PerRun<int> MasterTextureLimit = 0;    // how many times each texture is halved
  static inline PerRun<int> AnisotropicFiltering = 2;  // 0 off, 1 by texture, 2 forced
  static inline PerRun<int> VSyncCount = 1;
  static inline PerRun<int> PixelLightCount = 4;
  static inline PerRun<int> SkinWeights = 4;
  static inline PerRun<int> ActiveColorSpace = 1;  // 1 linear
};

}  // namespace platform
