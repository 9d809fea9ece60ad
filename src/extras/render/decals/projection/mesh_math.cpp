/*
 * Compares numbers, vectors and segments within tolerances and supplies small matrix helpers. The
 * MeshMath methods keep no state, and MeshTolerance checks values as they are set.
 * IntersectSegments chooses its case by the cross product of the two directions: it solves
 * crossing lines directly, treats a segment without length as a point and leaves the remaining
 * parallel ones to Overlap.
 */
#include "extras/render/decals/projection/mesh_math.h"

namespace game {

void MeshTolerance::SetAbsolute(float value) {
  if (value < 0) throw ArgumentRangeError(FormatText("the absolute tolerance {0} is negative", value));
  Absolute = value;
}

void MeshTolerance::SetRelative(float value) { Relative = MeshMath::CheckedShare(value, "the relative tolerance"); }

float MeshMath::CheckedShare(float value, std::string_view name) {
  if (value < 0 || value > 1) throw ArgumentRangeError(FormatText("{0} {1} is not within 0 to 1", name, value));
  return value;
}

bool MeshMath::NearlyEqual(float a, float b, const MeshTolerance& tolerance) {
  const float gap = std::abs(a - b);
  // With both tolerances at 0.0001, 1000 and 1000.05 are equal, as the relative limit is about
  // 0.1. Near zero, the absolute limit decides.
  return gap <= tolerance.Absolute || gap <= std::max(std::abs(a), std::abs(b)) * tolerance.Relative;
}

bool MeshMath::ArePerpendicular(const Vector3& a1, const Vector3& a2, const Vector3& b1, const Vector3& b2) {
  return Mathf::Approximately(Vector3::Dot((a2 - a1).Normalized(), (b2 - b1).Normalized()), 0);
}

float MeshMath::SegmentParameter(const Vector3& point, const Vector3& a, const Vector3& b) {
  const Vector3 way = b - a;
  // Dividing along the longest axis avoids a zero divisor unless a equals b. From (0, 0, 0) to (4,
  // 1, 0), the point (1, 0.25, 0) gives 1 / 4 = 0.25.
  float Vector3::* longest = &Vector3::Z;
  for (float Vector3::* axis : {&Vector3::Y, &Vector3::X}) {
    if (std::abs(way.*axis) > std::abs(way.*longest)) longest = axis;
  }
  return (point - a).*longest / way.*longest;
}

/// Whether two vectors are parallel, as exactly as floats of their size allow.
static bool AreInLine(const Vector3& a, const Vector3& b) {
  // The squared cross product grows with both squared lengths, so the limit uses this value twice.
  // For two vectors of length 10 it is 1e-10 * 100 * 100 = 1e-6.
  const float longest = std::max({1.0f, a.SqrMagnitude(), b.SqrMagnitude()});
  return Vector3::Cross(a, b).SqrMagnitude() < 1e-10f * longest * longest;
}

bool MeshMath::IsPointOnSegment(const Vector3& point, const Vector3& a, const Vector3& b) {
  // Between the ends, the two differences point in opposite directions and their dot product is
  // negative; at an end it is 0.
  return AreInLine(point - a, point - b) && Vector3::Dot(point - a, point - b) <= 0;
}

static bool IsShare(float t) { return t >= 0 && t <= 1; }

/// Returns a point that two parallel segments have in common.
static std::optional<Vector3> Overlap(const Vector3& a1, const Vector3& a2, const Vector3& b1, const Vector3& b2) {
  if (!AreInLine(b1 - a1, a2 - a1)) return std::nullopt;
  const float t1 = MeshMath::SegmentParameter(b1, a1, a2), t2 = MeshMath::SegmentParameter(b2, a1, a2);
  if (IsShare(t1)) return b1;
  if (IsShare(t2)) return b2;
  if (std::min(t1, t2) < 0 && std::max(t1, t2) > 1) return a1;
  return std::nullopt;
}

bool MeshMath::IntersectSegments(const Vector3& a1, const Vector3& a2, const Vector3& b1, const Vector3& b2,
                                 Vector3& point, bool& isSingle) {
  auto report = [&](const std::optional<Vector3>& found, bool single) {
    point = found.value_or(Vector3::Zero);
    isSingle = found && single;
    return found.has_value();
  };
  auto onePoint = [&](bool isFound, const Vector3& place) {
    return report(isFound ? std::optional(place) : std::nullopt, true);
  };

  const Vector3 first = a2 - a1, second = b2 - b1, offset = b1 - a1, normal = Vector3::Cross(first, second);
  // Compares the squared sine of the angle with 1e-12, whatever the lengths. A segment without
  // length gives 0 <= 0 and counts as parallel, which keeps the division by normal.SqrMagnitude()
  // below from meeting zero.
  const bool isParallel = normal.SqrMagnitude() <= 1e-12f * first.SqrMagnitude() * second.SqrMagnitude();
  if (!isParallel) {
    const float gap = Vector3::Dot(normal, offset);
    const float longest = std::max({first.SqrMagnitude(), second.SqrMagnitude(), offset.SqrMagnitude()});
    const bool isInPlane = gap * gap <= 1e-10f * first.SqrMagnitude() * second.SqrMagnitude() * longest;
    if (!isInPlane) return report(std::nullopt, false);
    // For (0, 0, 0) to (4, 0, 0) and (1, -1, 0) to (1, 1, 0), the normal is (0, 0, 8) and t = 16 /
    // 64 = 0.25, which is the point (1, 0, 0).
    const float t = Vector3::Dot(Vector3::Cross(offset, second), normal) / normal.SqrMagnitude();
    return onePoint(IsShare(t), a1 + first * t);
  }
  if (VectorCompare::Approximately(first, Vector3::Zero)) return onePoint(IsPointOnSegment(a1, b1, b2), a1);
  if (VectorCompare::Approximately(second, Vector3::Zero)) return onePoint(IsPointOnSegment(b1, a1, a2), b1);
  return report(Overlap(a1, a2, b1, b2), false);
}

bool MeshMath::IntersectSegments(const Vector3& a1, const Vector3& a2, const Vector3& b1, const Vector3& b2,
                                 Vector3& point) {
  bool isSingle;
  return IntersectSegments(a1, a2, b1, b2, point, isSingle);
}

bool MeshMath::SegmentsIntersect(const Vector3& p1, const Vector3& p2, const Vector3& p3, const Vector3& p4) {
  Vector3 point;
  return IntersectSegments(p1, p3, p2, p4, point);
}

Vector3 MeshMath::TriangleNormal(const Vector3& a, const Vector3& b, const Vector3& c) {
  return Vector3::Cross((b - a).Normalized(), (c - b).Normalized()).Normalized();
}

float MeshMath::Determinant(const Matrix4x4& m) {
  // Laplace expansion: each 2x2 determinant of the upper two rows is multiplied by that of the
  // lower two rows in the other two columns.
  auto minor = [&](int row, int a, int b) { return m(row, a) * m(row + 1, b) - m(row, b) * m(row + 1, a); };
  return minor(0, 0, 1) * minor(2, 2, 3) - minor(0, 0, 2) * minor(2, 1, 3) + minor(0, 0, 3) * minor(2, 1, 2) +
         minor(0, 1, 2) * minor(2, 0, 3) - minor(0, 1, 3) * minor(2, 0, 2) + minor(0, 2, 3) * minor(2, 0, 1);
}

Matrix4x4 MeshMath::LerpMatrix(const Matrix4x4& a, const Matrix4x4& b, float t) {
  auto column = [&](int i) { return Vector4::Lerp(a.GetColumn(i), b.GetColumn(i), t); };
  return {column(0), column(1), column(2), column(3)};
}

Vector3 VectorCompare::Reflect(const Vector3& v, const Vector3& normal) {
  const float along = Vector3::Dot(normal, v);
  // The first case also covers a zero normal, which would divide by zero. For v = (1, -1, 0) and
  // the normal (0, 2, 0), along is -2 and the result is (1, 1, 0).
  return Mathf::Approximately(along, 0) ? v : v - normal * (2 * along / normal.SqrMagnitude());
}

}  // namespace game
