#pragma once

#include <memory>

#include "platform/core/matrix.h"
#include "platform/physics/collision_mesh.h"
#include "platform/physics/distances.h"

namespace platform {

class Transform;
struct ShapeSource;

/// Where a ray has met a collider.
struct ShapeHit {
  float Distance = 0;
  Vector3 Point, Normal;
  int Triangle = -1;   // set for meshes
  float B = 0, C = 0;  // weight of the second and third corner
};

/// The surface of a collider in world space, and exact tests for it.
class ColliderShape {
 public:
  enum class Kind : char { None, Box, Sphere, Mesh };  // None: no surface, or a pose that is not finite

  Kind Is = Kind::None;
  AxisBox Box;
  Vector3 Middle;                             // of boxes and spheres
  Vector3 Axes[3], Half;                      // of boxes: unit vectors along the edges, and half their lengths
  float Radius = 0;                           // of spheres
  std::shared_ptr<const CollisionMesh> Mesh;  // of meshes; matrices convert its points to world space and back
  Matrix4x4 ToWorld, ToLocal;

  void Place(const ShapeSource& source, const Transform& transform);

  /// Ignores surfaces that the ray meets from inside. `direction` has unit length.
  bool Raycast(const Vector3& origin, const Vector3& direction, float limit, ShapeHit& hit) const;
  bool TouchesSphere(const Vector3& point, float radius) const;
  /// Whether a moving sphere meets a surface that faces it.
  bool MeetsSphere(const Vector3& from, const Vector3& to, float radius) const;

  /// Calls `visit(triangle, corners)` for each triangle of the mesh near the box. The corners are in world space, and
  /// (b − a) × (c − a) points outwards.
  template <class Visit>
  void VisitTriangles(const AxisBox& box, const Visit& visit) const {
    Mesh->Triangles.VisitBox(LocalBox(box), [&](int triangle, const Triangle& local) {
      visit(triangle, {ToWorld.MultiplyPoint3x4(local[isMirrored]), ToWorld.MultiplyPoint3x4(local[!isMirrored]),
                       ToWorld.MultiplyPoint3x4(local[2])});
    });
  }
  /// Whether objects can catch on the edge from corner `i` to the next one.
  bool IsSharp(int triangle, int i) const { return Mesh->IsSharp(triangle, isMirrored && i ? 3 - i : i); }

 private:
  bool RaycastBox(const Vector3& origin, const Vector3& direction, float limit, ShapeHit& hit) const;
  bool RaycastSphere(const Vector3& origin, const Vector3& direction, float limit, ShapeHit& hit) const;
  bool RaycastMesh(const Vector3& origin, const Vector3& direction, float limit, ShapeHit& hit) const;
  AxisBox LocalBox(const AxisBox& world) const;

  bool isMirrored = false;  // whether a negative scale turns the mesh inside out
};

}  // namespace platform
