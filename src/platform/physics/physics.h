#pragma once

#include <limits>
#include <span>
#include <vector>

#include "platform/core/geometry.h"
#include "platform/physics/collider.h"
#include "platform/physics/rigidbody.h"

namespace platform {

/// Where a ray met a surface. A plain value: everything can be written, and the collider may be gone later.
struct RaycastHit {
  Vector3 Point;
  Vector3 Normal;  // of the face, outward
  float Distance = 0;
  Ref<platform::Collider> Collider;
  int TriangleIndex = 0;                               // of mesh colliders, else −1
  Vector2 TextureCoord, TextureCoord2, LightmapCoord;  // of mesh colliders with such a channel, else zero

  Ref<platform::Rigidbody> Rigidbody() const;  // the collider's
  Ref<platform::Transform> Transform() const;  // the body's, else the collider's
};

/// Questions to the world. They see every pose, layer and shape that was written before.
///
/// Surfaces are hit from outside only: a ray that starts inside a collider passes it. The mask alone decides, not which
/// layers collide; triggers are hit. A direction needs no unit length. A zero or non-finite one hits nothing.
struct Physics {
  static constexpr int DefaultLayers = ~(1 << 2);  // all but IgnoreRaycast
  static constexpr float Endless = std::numeric_limits<float>::infinity();

  static Vector3 Gravity();
  static void SetGravity(const Vector3& value);

  /// The nearest hit; a miss gives an all-zero record.
  static bool Raycast(const Vector3& origin, const Vector3& direction, RaycastHit& hit, float length = Endless,
                      int mask = DefaultLayers);
  static bool Raycast(const Ray& ray, RaycastHit& hit, float length = Endless, int mask = DefaultLayers) {
    return Raycast(ray.Origin, ray.Direction, hit, length, mask);
  }
  static bool Raycast(const Vector3& origin, const Vector3& direction, float length = Endless,
                      int mask = DefaultLayers);
  static bool Linecast(const Vector3& from, const Vector3& to, RaycastHit& hit, int mask = DefaultLayers);

  /// One hit per collider, the nearest first; a full buffer keeps the nearest.
  static std::vector<RaycastHit> RaycastAll(const Ray& ray, float length = Endless, int mask = DefaultLayers);
  static int RaycastNonAlloc(const Vector3& origin, const Vector3& direction, std::span<RaycastHit> buffer,
                             float length = Endless, int mask = DefaultLayers);

  /// Whether a moving sphere meets anything that it does not touch at the start.
  static bool SphereCast(const Vector3& origin, float radius, const Vector3& direction, float length = Endless,
                         int mask = DefaultLayers);
  static std::vector<Ref<Collider>> OverlapSphere(const Vector3& point, float radius, int mask = DefaultLayers);

  static bool GetIgnoreLayerCollision(int a, int b);
  static void IgnoreLayerCollision(int a, int b, bool ignore = true);
  static Ref<Collider> GetColliderByInstanceID(int id);

  /// Triangles around the points, three indices each, their outer sides outward. Empty when the points span no volume.
  static std::vector<int> ConvexHull(std::span<const Vector3> points);
};

}  // namespace platform
