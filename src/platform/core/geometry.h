/*
 * Defines small value types for rectangles, rays, planes and axis-aligned boxes, with their simple
 * operations inline. Planes and rays rely on vectors of length 1: their constructors normalize,
 * but the fields are public and can be set without that. Boxes are stored as center and half size,
 * and Min and Max are computed on each call.
 */
#pragma once

#include <array>
#include <span>

#include "platform/core/matrix.h"

namespace platform {

struct Rect {
  float X = 0, Y = 0, Width = 0, Height = 0;
  RECORD(X, Y, Width, Height)

  constexpr Rect() = default;
  constexpr Rect(float x, float y, float width, float height) : X(x), Y(y), Width(width), Height(height) {}
  constexpr Rect(Vector2 position, Vector2 size) : X(position.X), Y(position.Y), Width(size.X), Height(size.Y) {}
  // Turns corners into a position and a size: (1, 2, 4, 6) becomes X 1, Y 2, Width 3, Height 4.
  static constexpr Rect MinMaxRect(float xMin, float yMin, float xMax, float yMax) {
    return {xMin, yMin, xMax - xMin, yMax - yMin};
  }

  constexpr float XMin() const { return X; }
  constexpr float YMin() const { return Y; }
  constexpr float XMax() const { return X + Width; }
  constexpr float YMax() const { return Y + Height; }
  constexpr Vector2 Position() const { return {X, Y}; }
  constexpr Vector2 Size() const { return {Width, Height}; }
  constexpr Vector2 Min() const { return {X, Y}; }
  constexpr Vector2 Max() const { return {XMax(), YMax()}; }
  constexpr Vector2 Center() const { return {X + Width / 2, Y + Height / 2}; }
  // The minimum edges belong to the rectangle, the maximum edges do not, so a point on the border
  // between two adjoining rectangles is in one of them only. A negative width or height contains
  // nothing.
  constexpr bool Contains(Vector2 p) const { return p.X >= X && p.X < XMax() && p.Y >= Y && p.Y < YMax(); }
  // Rectangles that only share an edge do not overlap, unlike boxes in Bounds::Intersects.
  constexpr bool Overlaps(const Rect& r) const { return r.XMax() > X && r.X < XMax() && r.YMax() > Y && r.Y < YMax(); }

  constexpr bool operator==(const Rect&) const = default;
  std::string ToText(std::string_view format = "F2") const;
};

struct Ray {
  Vector3 Origin, Direction;
  RECORD(Origin, Direction)

  constexpr Ray() = default;
  Ray(const Vector3& origin, const Vector3& direction) : Origin(origin), Direction(direction.Normalized()) {}
  // The distance is in units of length only while Direction has length 1.
  constexpr Vector3 GetPoint(float distance) const { return Origin + Direction * distance; }
};

/// All points p with Dot(Normal, p) + Distance = 0.
struct Plane {
  Vector3 Normal;
  float Distance = 0;
  RECORD(Normal, Distance)

  constexpr Plane() = default;
  // The distance is taken as it is and not scaled with the normal, so it must fit the normalized
  // one.
  Plane(const Vector3& normal, float distance) : Normal(normal.Normalized()), Distance(distance) {}
  // Uses the member Normal, already normalized, and not the parameter. This needs Normal to be
  // declared before Distance, as members are initialized in that order.
  Plane(const Vector3& normal, const Vector3& point)
      : Normal(normal.Normalized()), Distance(-Vector3::Dot(Normal, point)) {}
  // The order of the points decides which way the normal faces: swapping b and c turns it around.
  Plane(const Vector3& a, const Vector3& b, const Vector3& c) : Plane(Vector3::Cross(b - a, c - a), a) {}

  constexpr float GetDistanceToPoint(const Vector3& p) const { return Vector3::Dot(Normal, p) + Distance; }
  constexpr bool GetSide(const Vector3& p) const { return GetDistanceToPoint(p) > 0; }
  // Returns false if the ray misses the plane: `distance` is then 0 for a parallel ray, otherwise negative.
  bool Raycast(const Ray& ray, float& distance) const;
};

/// An axis-aligned box.
struct Bounds {
  // Extents is half the size: a box made with size (2, 4, 6) has extents (1, 2, 3).
  Vector3 Center, Extents;
  RECORD(Center, Extents)

  constexpr Bounds() = default;
  constexpr Bounds(const Vector3& center, const Vector3& size) : Center(center), Extents(size * 0.5f) {}

  constexpr Vector3 Size() const { return Extents * 2; }
  constexpr Vector3 Min() const { return Center - Extents; }
  constexpr Vector3 Max() const { return Center + Extents; }
  constexpr void SetSize(const Vector3& size) { Extents = size * 0.5f; }
  constexpr void SetMinMax(const Vector3& min, const Vector3& max) {
    // Extents must be set first, as the center is derived from it. From 1 to 5 on an axis gives
    // extent 2 and center 3.
    Extents = (max - min) * 0.5f;
    Center = min + Extents;
  }

  bool Contains(const Vector3& point) const;
  bool Intersects(const Bounds& other) const;  // true also if they only touch
  // Keeps what the box already covers, so to enclose a set of points, begin with a box at the
  // first of them.
  void Encapsulate(const Vector3& point) { SetMinMax(Vector3::Min(Min(), point), Vector3::Max(Max(), point)); }
  void Encapsulate(const Bounds& other) {
    SetMinMax(Vector3::Min(Min(), other.Min()), Vector3::Max(Max(), other.Max()));
  }
  float SqrDistance(const Vector3& point) const;  // 0 inside
  bool IntersectRay(const Ray& ray) const {
    float distance;
    return IntersectRay(ray, distance);
  }
  bool IntersectRay(const Ray& ray, float& distance) const;  // the distance is 0 if the ray starts inside

  friend constexpr bool operator==(const Bounds& a, const Bounds& b) {
    return a.Center == b.Center && a.Extents == b.Extents;
  }
};

struct GeometryUtility {
  /// Returns the left, right, bottom, top, near and far plane of a projection times world-to-camera matrix. Normals
  /// point inwards.
  static std::array<Plane, 6> CalculateFrustumPlanes(const Matrix4x4& worldToProjection);
  static bool TestPlanesAABB(std::span<const Plane> planes, const Bounds& bounds);
};

template <>
struct KindFor<Rect> : ValueKind<Rect> {};
template <>
struct KindFor<Ray> : ValueKind<Ray> {};
template <>
struct KindFor<Plane> : ValueKind<Plane> {};
template <>
struct KindFor<Bounds> : ValueKind<Bounds> {};

}  // namespace platform
