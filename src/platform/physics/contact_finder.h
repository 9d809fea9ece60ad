#pragma once

#include <vector>

#include "platform/physics/collider_shape.h"

namespace platform {

struct ContactPoint {
  Vector3 Point;       // on the surface of b
  Vector3 Normal;      // from b towards a
  float Distance = 0;  // between the surfaces along the normal; below 0 they overlap
};

/// The corners, faces and edges of something convex in the world.
struct Polytope {
  struct Face {
    Vector3 Normal;
    std::span<const int> Corners;  // in order around it
  };
  Vector3 Middle;
  std::vector<Vector3> Corners;
  std::vector<Face> Faces;
  std::vector<Vector3> EdgeWays;  // directions of the edges, each once

  void SetBox(const ColliderShape& shape);
  void SetHull(const ColliderShape& shape);  // around a mesh
  void SetTriangle(const Triangle& triangle);
};

/// Finds where two colliders touch. Meshes count with their triangles, each from its outer side, or with the hull
/// around them.
class ContactFinder {
 public:
  struct Side {
    const ColliderShape& Shape;
    bool AsHull;  // for meshes
  };

  /// How the sides are about to move.
  struct Approach {
    Vector3 Way;     // of a, seen from b
    float Turn = 0;  // how far their turning may bring a point
    bool IsOneStill = true;

    Approach Reversed() const { return {-Way, Turn, IsOneStill}; }
  };

  /// Adds points that are no farther apart than `margin`. One of both has to be convex.
  void Find(const Side& a, const Side& b, float margin, const Approach& approach, std::vector<ContactPoint>& points);
  bool Overlap(const Side& a, const Side& b);

 private:
  Polytope first, second;
};

}  // namespace platform
