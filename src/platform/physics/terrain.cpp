/*
 * Turns a square grid of height samples into heights and normals at places between them, and keeps
 * a per-run list of the enabled terrains, with the newest at its end. A world point becomes a
 * share of the terrain's size, then a grid position, whose four surrounding samples are blended.
 */
#include "platform/physics/terrain.h"

#include <algorithm>

#include "platform/core/per_run.h"
#include "platform/core/transform.h"

namespace platform {

int TerrainData::HeightmapResolution() const {
  // Rounds, because cutting off a root just below a whole number would lose a sample per side.
  return static_cast<int>(std::lround(std::sqrt(static_cast<double>(Heights.size()))));
}

Vector3 TerrainData::HeightmapScale() const {
  auto steps = static_cast<float>(std::max(HeightmapResolution() - 1, 1));
  return {Size.X / steps, Size.Y, Size.Z / steps};
}

float TerrainData::GetHeight(int x, int y) const {
  int side = HeightmapResolution();
  if (side == 0) return 0;
  // The bounds check matters when the count is not a square: 3 heights round to a side of 2, and
  // the fourth place then reads as 0.
  std::size_t index = static_cast<std::size_t>(std::clamp(y, 0, side - 1)) * side + std::clamp(x, 0, side - 1);
  return index < Heights.size() ? Heights[index] * Size.Y : 0;
}

Vector3 TerrainData::NormalAt(int x, int y) const {
  Vector3 scale = HeightmapScale();
  float alongX = GetHeight(x + 1, y) - GetHeight(x - 1, y), alongZ = GetHeight(x, y + 1) - GetHeight(x, y - 1);
  return Vector3(-alongX / (2 * scale.X), 1, -alongZ / (2 * scale.Z)).Normalized();
}

template <class T>
T TerrainData::Interpolate(float u, float v, T (TerrainData::*sample)(int, int) const) const {
  auto steps = static_cast<float>(std::max(HeightmapResolution() - 1, 0));
  float x = Mathf::Clamp01(u) * steps, y = Mathf::Clamp01(v) * steps;
  // At u = 1 the left sample is the last one and its right neighbour has weight 0; GetHeight
  // clamps that neighbour's index to the grid.
  int left = TruncToInt32(x), low = TruncToInt32(y);
  float right = x - static_cast<float>(left), up = y - static_cast<float>(low);
  T below = (this->*sample)(left, low) * (1 - right) + (this->*sample)(left + 1, low) * right;
  T above = (this->*sample)(left, low + 1) * (1 - right) + (this->*sample)(left + 1, low + 1) * right;
  return below * (1 - up) + above * up;
}

Vector3 TerrainData::GetInterpolatedNormal(float u, float v) const {
  return Interpolate(u, v, &TerrainData::NormalAt).Normalized();
}

static PerRun<std::vector<Ref<Terrain>>> terrains;

void Terrain::OnEnable() { terrains->push_back(this); }
void Terrain::OnDisable() { std::erase(*terrains, Ref<Terrain>(this)); }

Ref<Terrain> Terrain::ActiveTerrain() { return terrains->empty() ? nullptr : terrains->back(); }

float Terrain::SampleHeight(const Vector3& worldPoint) const {
  if (!TerrainData) return 0;
  Vector3 place = worldPoint - GetTransform()->Position(), size = TerrainData->Size;
  return TerrainData->Interpolate(place.X / size.X, place.Z / size.Z, &platform::TerrainData::GetHeight);
}

}  // namespace platform
