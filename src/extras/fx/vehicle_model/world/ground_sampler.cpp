/*
 * Collects ground points in an area of the map. MaskCellSampler lists the pixels of a mask whose
 * red value passes a threshold; GroundSampler lays the mask as a grid over the area and casts rays
 * down at its cells. The cells must be set up before GroundSampler::Init, which reads their grid
 * size, and must outlive the sampler, which keeps a pointer to them.
 */
#include "extras/fx/vehicle_model/world/ground_sampler.h"

#include "platform/graphics/renderer.h"

namespace game {

void MaskCellSampler::Init(const Ref<Texture2D>& mask, float threshold, bool below) {
  Mask = mask;
  Cells.clear();
  for (int x = 0; x < Width(); ++x) {
    for (int y = 0; y < Height(); ++y) {
      if (TestPixel(x, y, threshold, below)) Cells.emplace_back(static_cast<float>(x), static_cast<float>(y));
    }
  }
}
bool MaskCellSampler::TestPixel(int x, int y, float threshold, bool below) const {
  float red = Mask->GetPixel(x, y).R;
  return below ? threshold >= red : threshold < red;
}

void GroundSampler::Init(const GroundSamplerSettings& value, const MaskCellSampler& cells) {
  settings = value;
  sampler = &cells;
  // Extents are half sizes: 50 metres over a mask 200 pixels wide give cells of 2 * 50 / 200 = 0.5
  // metres.
  cellWidth = 2 * settings.Area.Extents.X / static_cast<float>(cells.Width());
  cellDepth = 2 * settings.Area.Extents.Z / static_cast<float>(cells.Height());
}

bool GroundSampler::Sample(int x, int y, GroundSample& sample) const {
  const Bounds& area = settings.Area;
  constexpr float above = 11, below = 100;  // metres above and below the area
  Vector3 start =
      area.Center - area.Extents + Vector3(static_cast<float>(x) * cellWidth, 0, static_cast<float>(y) * cellDepth);
  start.Y = area.Center.Y + area.Extents.Y + above;
  sample = {};
  // The first collider in the list with an uncovered hit wins, even if a later one lies higher.
  for (const Ref<Collider>& collider : settings.Colliders) {
    RaycastHit hit;
    if (!collider->Raycast({start, Vector3::Down}, hit, area.Extents.Y * 2 + below)) continue;
    sample.Point = hit.Point;
    if (IsCovered(hit.Point, collider)) continue;
    sample.LightmapIndex = collider->GetComponent<Renderer>()->LightmapIndex;
    if (sample.LightmapIndex >= 0) sample.LightmapCoord = hit.LightmapCoord;
    return true;
  }
  sample.Point = start;
  return false;
}
bool GroundSampler::IsCovered(const Vector3& point, const Ref<Collider>& collider) {
  constexpr float height = 2;
  RaycastHit cover;
  // The ray starts 2 metres above the point, so higher roofs do not count. The margin of 1
  // centimetre ignores surfaces at almost the same height.
  return Physics::Raycast(point + Vector3::Up * height, Vector3::Down, cover, height) &&
         cover.Point.Y > point.Y + 0.01f && cover.Collider != collider;
}

std::vector<GroundSample> GroundSampler::SampleAll(const std::vector<Vector2>& cells) const {
  std::vector<GroundSample> samples;
  for (const Vector2& cell : cells) {
    GroundSample sample;
    if (Sample(TruncToInt32(cell.X), TruncToInt32(cell.Y), sample)) samples.push_back(sample);
  }
  return samples;
}
float GroundSampler::CoveredArea() const {
  // Fractions are cut off: 1001 cells of 0.5 by 0.5 metres give 250.25, which becomes 250.
  return std::trunc(cellDepth * cellWidth * static_cast<float>(sampler->Cells.size()));
}

}  // namespace game
