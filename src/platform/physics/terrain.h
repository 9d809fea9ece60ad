#pragma once

#include <vector>

#include "platform/core/behaviour.h"

namespace platform {

/// The heights of a landscape, on a square grid of samples.
class TerrainData : public Object {
 public:
  Vector3 Size{1000, 600, 1000};  // in the world
  std::vector<float> Heights;     // 0 to 1 of Size.Y; row by row along z, each along x
  FIELDS(Object, Size, Heights)

  int HeightmapResolution() const;                        // samples along each side
  Vector3 HeightmapScale() const;                         // the distance between neighbours, and the height of 1
  float GetHeight(int x, int y) const;                    // in the world's unit; outside: that of the nearest edge
  Vector3 GetInterpolatedNormal(float u, float v) const;  // u and v from 0 to 1

 private:
  friend class Terrain;
  template <class T>
  T Interpolate(float u, float v, T (TerrainData::*sample)(int, int) const) const;
  Vector3 NormalAt(int x, int y) const;
};

/// A landscape. Its origin is the corner with the lowest x and z; rotation and scale play no part.
class Terrain : public EngineBehaviour {
 public:
  Ref<platform::TerrainData> TerrainData;
  FIELDS(EngineBehaviour, TerrainData)

  static Ref<Terrain> ActiveTerrain();                  // the one switched on last; none without one
  float SampleHeight(const Vector3& worldPoint) const;  // above the terrain's own height

  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace platform
