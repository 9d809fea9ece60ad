#pragma once

#include <memory>
#include <optional>

#include "platform/core/ref.h"
#include "platform/physics/hull.h"
#include "platform/physics/triangle_tree.h"

namespace platform {

class Mesh;

/// What colliders need to know of a mesh. All colliders with the same mesh share it.
class CollisionMesh {
 public:
  CollisionMesh(std::span<const Vector3> points, std::span<const int> triangles) : Triangles(points, triangles) {}

  const TriangleTree Triangles;

  const Hull& Around() const;  // calculated at the first call

  /// Whether objects can catch on the edge of the triangle from corner `i` to the next one: it is sharp or the border
  /// of the surface.
  bool IsSharp(int triangle, int i) const;

 private:
  void FindSharpEdges() const;

  mutable std::optional<Hull> hull;
  mutable std::vector<bool> sharpEdges;
};

/// Returns null for null and for a mesh without a surface.
std::shared_ptr<const CollisionMesh> CollisionMeshOf(const Ref<Mesh>& mesh);

}  // namespace platform
