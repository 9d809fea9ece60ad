#pragma once

#include "framework/framework.h"
#include "platform/physics/physics.h"

namespace game {

/// One decal that is wanted: the ray that finds its surface, its size, and its place in the atlas.
struct DecalRequest {
  static constexpr std::array<int, 5> FirstTileEverywhere{};

  Vector3 Position, Direction;  // of the ray; of unit length
  float Size = 0;               // half the side of its square
  Vector3 Up = Vector3::Up;     // turns it about the surface's normal
  float MaxDistance = 0;
  int AtlasColumns = 1, AtlasRows = 1;
  std::span<const int, 5> SurfaceTiles = FirstTileEverywhere;  // by surface kind; they stay their owner's
  RaycastHit Hit;

  Ray GetRay() const { return {Position, Direction}; }
  void SetRay(const Ray& ray) {
    Position = ray.Origin;
    Direction = ray.Direction;
  }
};

}  // namespace game
