#pragma once

#include "framework/framework.h"
#include "platform/physics/physics.h"

namespace game {

/// A decal to be created: the ray that finds its surface, its size, and its tile in the atlas.
struct DecalRequest {
  static constexpr std::array<int, 5> FirstTileEverywhere{};

  Vector3 Position, Direction;  // the ray; `Direction` has unit length
  float Size = 0;               // half the side of its square
  Vector3 Up = Vector3::Up;     // direction from the middle of the picture to its upper edge
  float MaxDistance = 0;
  int AtlasColumns = 1, AtlasRows = 1;
  // First tile for each kind of surface; refers to an array that must outlive the request.
  std::span<const int, 5> SurfaceTiles = FirstTileEverywhere;
  RaycastHit Hit;

  Ray GetRay() const { return {Position, Direction}; }
  void SetRay(const Ray& ray) {
    Position = ray.Origin;
    Direction = ray.Direction;
  }
};

}  // namespace game
