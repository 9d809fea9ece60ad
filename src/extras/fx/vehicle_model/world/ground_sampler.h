#pragma once

#include "framework/framework.h"
#include "platform/graphics/texture.h"
#include "platform/physics/physics.h"

namespace game {

/// Selects the pixels of a mask where objects are to be placed, column by column.
class MaskCellSampler {
 public:
  void Init(const Ref<Texture2D>& mask, float threshold, bool below);
  // Compares the red channel; `below` includes the threshold itself.
  bool TestPixel(int x, int y, float threshold, bool below) const;
  int Width() const { return Mask->Width(); }
  int Height() const { return Mask->Height(); }

  Ref<Texture2D> Mask;
  std::vector<Vector2> Cells;
};

/// A point on the ground, with its position in the lightmaps.
struct GroundSample {
  Vector3 Point;
  Vector2 LightmapCoord;
  int LightmapIndex = -1;
};

struct GroundSamplerSettings {
  std::vector<Ref<Collider>> Colliders;  // the ground; the first collider with an uncovered point is used
  Bounds Area;                           // the mask covers the ground plan of this box
};

/// Finds points on the ground for the cells of a mask.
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
