#pragma once

#include <array>
#include <vector>

#include "platform/core/color.h"
#include "platform/core/per_run.h"
#include "platform/core/ref.h"

namespace platform {

class Material;
class Texture2D;

/// Ambient light: nine coefficients for red, then green, then blue.
using AmbientProbeValues = std::array<float, 27>;

/// Fog, ambient light and sky of all cameras: `RenderSettings::Fog = true;`
struct RenderSettings {
  static inline PerRun<bool> Fog = false;
  static inline PerRun<int> FogMode = 3;  // 1 linear, 2 exponential, 3 exponential squared
  static inline PerRun<Color> FogColor = Color::Gray;
  static inline PerRun<float> FogDensity = 0.01f;
  static inline PerRun<float> FogStartDistance = 0;
  static inline PerRun<float> FogEndDistance = 300;
  static inline PerRun<Ref<Material>> Skybox;
  static inline PerRun<AmbientProbeValues> AmbientProbe;
  static inline PerRun<float> ReflectionIntensity = 1;
};

/// Baked light. A renderer refers to it by its index in the list.
struct LightmapData {
  Ref<Texture2D> Color, Direction, ShadowMask;
};
struct LightmapSettings {
  static std::vector<LightmapData> Lightmaps();
  static void SetLightmaps(std::vector<LightmapData> value);
};

}  // namespace platform
