#pragma once

#include <array>

#include "platform/core/vector.h"

namespace platform {

using Triangle = std::array<Vector3, 3>;

inline bool IsFinite(const Vector3& v) { return std::isfinite(v.X) && std::isfinite(v.Y) && std::isfinite(v.Z); }
inline float Along(const Vector3& v, int axis) { return axis == 0 ? v.X : axis == 1 ? v.Y : v.Z; }

/// Normalizes also vectors that are too short for `Normalized`. Not for the zero vector.
inline Vector3 Unit(const Vector3& v) { return v / v.Magnitude(); }
inline Vector3 NormalOf(const Triangle& t) { return Unit(Vector3::Cross(t[1] - t[0], t[2] - t[0])); }

Vector3 ClosestPointOnSegment(const Vector3& a, const Vector3& b, const Vector3& point);

/// Sets bit i of `corners` if corner i has a share in the result.
Vector3 ClosestPointOnTriangle(const Triangle& triangle, const Vector3& point, int* corners = nullptr);

float SqrDistanceOfSegments(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d);
// Squared distance of the triangle from the line segment between a and b.
float SqrDistanceToTriangle(const Vector3& a, const Vector3& b, const Triangle& triangle);

}  // namespace platform
