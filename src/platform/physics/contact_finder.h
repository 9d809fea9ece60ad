#pragma once

#include <vector>

#include "platform/physics/collider_shape.h"

namespace platform {

struct ContactPoint {
  Vector3 Point;       // on the surface of b
  Vector3 Normal;      // from b towards a
  float Distance = 0;  // distance of the surfaces along the normal; negative if they overlap
};

/// The corners, faces and edges of a convex shape in world space.
struct Polytope {
  struct Face {
    Vector3 Normal;
    std::span<const int> Corners;  // in order around the face
  };
  Vector3 Middle;
  std::vector<Vector3> Corners;
  std::vector<Face> Faces;
  std::vector<Vector3> EdgeDirections;  // without repetition

  void SetBox(const ColliderShape& shape);
  void SetHull(const ColliderShape& shape);  // uses the convex hull of a mesh
  void SetTriangle(const Triangle& triangle);
};

/// Finds where two colliders touch. A mesh counts either with its triangles, each from its outer side, or with its
/// convex hull.
class ContactFinder {
 public:
  struct Side {
    const ColliderShape& Shape;
    bool AsHull;  // whether the convex hull represents a mesh
  };

  /// The expected movement in the step.
  struct Approach {
    Vector3 Movement;            // of a, relative to b
    float RotationDistance = 0;  // the largest distance that rotation can move a point
    bool IsOneStill = true;

    Approach Reversed() const { return {-Movement, RotationDistance, IsOneStill}; }
  };

  /// Adds points with a distance of at most `margin`. At least one side has to be convex.
  void Find(const Side& a, const Side& b, float margin, const Approach& approach, std::vector<ContactPoint>& points);
  bool Overlap(const Side& a, const Side& b);

 private:
  Polytope first, second;
};

}  // namespace platform
