#pragma once

#include <limits>
#include <span>
#include <vector>

#include "platform/core/geometry.h"
#include "platform/physics/collider.h"
#include "platform/physics/rigidbody.h"

namespace platform {

/// Where a ray has met a surface. A plain value, whose collider may be destroyed later.
struct RaycastHit {
  Vector3 Point;
  Vector3 Normal;  // of the face, pointing outwards
  float Distance = 0;
  Ref<platform::Collider> Collider;
  int TriangleIndex = 0;                               // for mesh colliders, otherwise -1
  Vector2 TextureCoord, TextureCoord2, LightmapCoord;  // zero unless the mesh has such a channel

  Ref<platform::Rigidbody> Rigidbody() const;  // body of the collider
  Ref<platform::Transform> Transform() const;  // of the body, or of the collider if it has no body
};

/// Queries about the world. They consider every pose, layer and shape that was written before.
///
/// Only surfaces that face the ray are hit: a ray that starts inside a collider leaves it. Triggers are hit. Only the
/// mask selects layers, not whether they collide. A direction may have any length; a zero or infinite one hits nothing.
struct Physics {
  static constexpr int DefaultLayers = ~(1 << 2);  // all layers except IgnoreRaycast
  static constexpr float Endless = std::numeric_limits<float>::infinity();

  static Vector3 Gravity();
  static void SetGravity(const Vector3& value);

  /// Finds the nearest hit. Without one, `hit` is all zeros.
  static bool Raycast(const Vector3& origin, const Vector3& direction, RaycastHit& hit, float length = Endless,
                      int mask = DefaultLayers);
  static bool Raycast(const Ray& ray, RaycastHit& hit, float length = Endless, int mask = DefaultLayers) {
    return Raycast(ray.Origin, ray.Direction, hit, length, mask);
  }
  static bool Raycast(const Vector3& origin, const Vector3& direction, float length = Endless,
                      int mask = DefaultLayers);
  static bool Linecast(const Vector3& from, const Vector3& to, RaycastHit& hit, int mask = DefaultLayers);

  /// Returns one hit per collider, sorted by distance. A full buffer keeps the nearest hits.
  static std::vector<RaycastHit> RaycastAll(const Ray& ray, float length = Endless, int mask = DefaultLayers);
  static int RaycastNonAlloc(const Vector3& origin, const Vector3& direction, std::span<RaycastHit> buffer,
                             float length = Endless, int mask = DefaultLayers);

  /// Whether a moving sphere meets a collider that it does not touch at the start.
  static bool SphereCast(const Vector3& origin, float radius, const Vector3& direction, float length = Endless,
                         int mask = DefaultLayers);
  static std::vector<Ref<Collider>> OverlapSphere(const Vector3& point, float radius, int mask = DefaultLayers);

  static bool GetIgnoreLayerCollision(int a, int b);
  static void IgnoreLayerCollision(int a, int b, bool ignore = true);
  static Ref<Collider> GetColliderByInstanceID(int id);

  /// Returns the triangles of the hull, three indexes each, with their outer sides outwards. Empty if the points span
  /// no volume.
  static std::vector<int> ConvexHull(std::span<const Vector3> points);
};

}  // namespace platform
