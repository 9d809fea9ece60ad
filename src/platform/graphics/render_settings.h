#pragma once

#include <array>
#include <vector>

#include "platform/core/color.h"
#include "platform/core/per_run.h"
#include "platform/core/ref.h"

namespace platform {

class Material;
class Texture2D;

/// Light from all around: nine coefficients for red, then for green, then for blue.
using AmbientProbeValues = std::array<float, 27>;

/// The surroundings of all cameras: `RenderSettings::Fog = true;`
struct RenderSettings {
  static PerRun<bool> Fog;
  static PerRun<int> FogMode;  // 1 linear, 2 exponential, 3 exponential squared
  static PerRun<Color> FogColor;
  static PerRun<float> FogDensity, FogStartDistance, FogEndDistance;
  static PerRun<Ref<Material>> Skybox;
  static PerRun<AmbientProbeValues> AmbientProbe;
  static PerRun<float> ReflectionIntensity;
};

/// Baked light of the objects whose renderers name its place in the list.
struct LightmapData {
  Ref<Texture2D> Color, Direction, ShadowMask;
};
struct LightmapSettings {
  static std::vector<LightmapData> Lightmaps();
  static void SetLightmaps(std::vector<LightmapData> value);
};

}  // namespace platform
