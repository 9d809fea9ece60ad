#pragma once

#include <vector>

#include "platform/core/behaviour.h"

namespace platform {

/// The heights of a landscape, on a square grid of samples.
class TerrainData : public Object {
 public:
  Vector3 Size{1000, 600, 1000};  // in metres
  std::vector<float> Heights;     // from 0 to 1, as a share of Size.Y; rows along x, one after the other along z
  FIELDS(Object, Size, Heights)

  int HeightmapResolution() const;  // number of samples along each side
  // Distance between neighbouring samples, and the height of the value 1.
  Vector3 HeightmapScale() const;
  // In metres; outside of the grid, the value of the nearest edge.
  float GetHeight(int x, int y) const;
  Vector3 GetInterpolatedNormal(float u, float v) const;  // u and v from 0 to 1

 private:
  friend class Terrain;
  template <class T>
  T Interpolate(float u, float v, T (TerrainData::*sample)(int, int) const) const;
  Vector3 NormalAt(int x, int y) const;
};

/// A landscape. Its origin is the corner with the lowest x and z. It ignores rotation and scale.
class Terrain : public EngineBehaviour {
 public:
  Ref<platform::TerrainData> TerrainData;
  FIELDS(EngineBehaviour, TerrainData)

  static Ref<Terrain> ActiveTerrain();                  // the last one that was enabled, or null
  float SampleHeight(const Vector3& worldPoint) const;  // relative to the terrain's position

  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace platform
