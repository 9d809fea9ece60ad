#pragma once

#include "framework/framework.h"
#include "platform/graphics/texture.h"
#include "platform/physics/physics.h"

namespace game {

/// The pixels of a mask that say where something is to stand, column by column.
class MaskCellSampler {
 public:
  void Init(const Ref<Texture2D>& mask, float threshold, bool below);
  bool TestPixel(int x, int y, float threshold, bool below) const;  // by its red; below includes the threshold
  int Width() const { return Mask->Width(); }
  int Height() const { return Mask->Height(); }

  Ref<Texture2D> Mask;
  std::vector<Vector2> Cells;
};

/// A place on the ground, and where its light is in the lightmaps.
struct GroundSample {
  Vector3 Point;
  Vector2 LightmapCoord;
  int LightmapIndex = -1;
};

struct GroundSamplerSettings {
  std::vector<Ref<Collider>> Colliders;  // the first one that is not covered counts
  Bounds Area;                           // the mask lies over its ground plan
};

/// Puts the cells of a mask on the ground.
class GroundSampler {
 public:
  void Init(const GroundSamplerSettings& settings, const MaskCellSampler& sampler);
  bool Sample(int x, int y, GroundSample& sample) const;
  std::vector<GroundSample> SampleAll(const std::vector<Vector2>& cells) const;
  float CoveredArea() const;  // square metres, rounded down

 private:
  static bool IsCovered(const Vector3& point, const Ref<Collider>& collider);

  const MaskCellSampler* sampler = nullptr;
  GroundSamplerSettings settings;
  float cellWidth = 0, cellDepth = 0;
};

}  // namespace game
