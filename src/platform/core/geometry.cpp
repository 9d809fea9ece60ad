/*
 * Computes ray hits, overlaps and distances for planes and boxes, and tests boxes against a
 * camera's view. The box tests compare Min and Max axis by axis, so they need extents that are not
 * negative. CalculateFrustumPlanes makes the planes that TestPlanesAABB then checks a box against.
 */
#include "platform/core/geometry.h"

namespace platform {
namespace {

/// Lets loops visit the three axes.
constexpr float Vector3::* Axes[] = {&Vector3::X, &Vector3::Y, &Vector3::Z};

}  // namespace

std::string Rect::ToText(std::string_view format) const { return Vector4(X, Y, Width, Height).ToText(format); }

bool Plane::Raycast(const Ray& ray, float& distance) const {
  float speed = Vector3::Dot(ray.Direction, Normal);
  if (std::fabs(speed) < 1e-6f) {
    distance = 0;
    return false;
  }
  // With the plane y = 0, an origin at y = 5 and direction (0, -1, 0), this gives -5 / -1 = 5. An
  // origin on the plane gives 0, which does not count as a hit.
  distance = -GetDistanceToPoint(ray.Origin) / speed;
  return distance > 0;
}

bool Bounds::Contains(const Vector3& point) const {
  Vector3 min = Min(), max = Max();
  for (auto axis : Axes) {
    if (!(point.*axis >= min.*axis && point.*axis <= max.*axis)) return false;
  }
  return true;
}

bool Bounds::Intersects(const Bounds& other) const {
  Vector3 min = Min(), max = Max(), otherMin = other.Min(), otherMax = other.Max();
  for (auto axis : Axes) {
    if (!(min.*axis <= otherMax.*axis && max.*axis >= otherMin.*axis)) return false;
  }
  return true;
}

float Bounds::SqrDistance(const Vector3& point) const {
  // Clamps the point to the box to get the nearest point in it. For a box from 0 to 2 on each
  // axis, (5, 1, 1) is clamped to (2, 1, 1) and the result is 9.
  return (point - Vector3::Max(Min(), Vector3::Min(Max(), point))).SqrMagnitude();
}

bool Bounds::IntersectRay(const Ray& ray, float& distance) const {
  Vector3 min = Min(), max = Max();
  // The range of distances at which the ray is inside all axes seen so far. Starting at 0 leaves
  // out boxes behind the origin.
  float enter = 0, leave = Mathf::Infinity;
  distance = 0;
  for (auto axis : Axes) {
    float origin = ray.Origin.*axis, direction = ray.Direction.*axis;
    if (direction == 0) {  // the ray is parallel to these two faces
      if (!(origin >= min.*axis && origin <= max.*axis)) return false;
      continue;
    }
    float first = (min.*axis - origin) / direction, second = (max.*axis - origin) / direction;
    if (direction < 0) std::swap(first, second);
    if (!(first <= leave && second >= enter)) return false;
    if (first > enter) enter = first;
    if (second < leave) leave = second;
  }
  distance = enter;
  return true;
}

std::array<Plane, 6> GeometryUtility::CalculateFrustumPlanes(const Matrix4x4& worldToProjection) {
  // The projection of a point inside satisfies -w <= x, y, z <= w. Each plane is therefore a sum of two matrix rows.
  std::array<Plane, 6> planes;
  Vector4 w = worldToProjection.GetRow(3);
  for (int i = 0; i < 6; ++i) {
    Vector4 row = worldToProjection.GetRow(i / 2);
    Vector4 plane = i % 2 == 0 ? w + row : w - row;
    float length = Vector3(plane).Magnitude();
    // Normal and Distance are divided by the same length: the plane stays where it is, and
    // GetDistanceToPoint gives true distances.
    planes[i].Normal = Vector3(plane) / length;
    planes[i].Distance = plane.W / length;
  }
  return planes;
}

bool GeometryUtility::TestPlanesAABB(std::span<const Plane> planes, const Bounds& bounds) {
  for (const Plane& plane : planes) {
    Vector3 n = plane.Normal, size = bounds.Extents;
    // How far the box extends from its center along the normal. A center 2 behind the plane with a
    // reach of 3 still passes. A box near a corner of the view can pass although it is outside.
    float reach = std::fabs(n.X) * size.X + std::fabs(n.Y) * size.Y + std::fabs(n.Z) * size.Z;
    if (plane.GetDistanceToPoint(bounds.Center) + reach < 0) return false;
  }
  return true;
}

}  // namespace platform
