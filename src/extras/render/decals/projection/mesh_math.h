#pragma once

#include "framework/framework.h"

namespace game {

/// The largest difference between two numbers that count as equal. It is enough if `Absolute` or `Relative` is met.
struct MeshTolerance {
  float Absolute = 0.0001f, Relative = 0.0001f;
  RECORD(Absolute, Relative)

  // Throw ArgumentRangeError for other values.
  void SetAbsolute(float value);  // 0 or more
  void SetRelative(float value);  // 0 to 1
};

struct MeshMath {
  static float CheckedShare(float value, std::string_view name);  // throws ArgumentRangeError outside of 0 to 1
  static bool NearlyEqual(float a, float b, const MeshTolerance& tolerance);

  static bool ArePerpendicular(const Vector3& a1, const Vector3& a2, const Vector3& b1, const Vector3& b2);
  static float SegmentParameter(const Vector3& point, const Vector3& a, const Vector3& b);  // 0 at a, 1 at b
  static bool IsPointOnSegment(const Vector3& point, const Vector3& a, const Vector3& b);
  /// If the segments are not parallel, the second one counts as an infinite line. `isSingle` is false if they overlap.
  static bool IntersectSegments(const Vector3& a1, const Vector3& a2, const Vector3& b1, const Vector3& b2,
                                Vector3& point, bool& isSingle);
  static bool IntersectSegments(const Vector3& a1, const Vector3& a2, const Vector3& b1, const Vector3& b2,
                                Vector3& point);
  /// Calls IntersectSegments for the segments from p1 to p3 and from p2 to p4.
  static bool SegmentsIntersect(const Vector3& p1, const Vector3& p2, const Vector3& p3, const Vector3& p4);
  /// Returns zero for a triangle without area.
  static Vector3 TriangleNormal(const Vector3& a, const Vector3& b, const Vector3& c);

  static float Determinant(const Matrix4x4& matrix);
  static Matrix4x4 LerpMatrix(const Matrix4x4& a, const Matrix4x4& b, float t);
  static Matrix4x4 NormalMatrix(const Matrix4x4& matrix) { return matrix.Inverse().Transpose(); }
};

/// Compares vectors of two, three or four numbers component by component.
struct VectorCompare {
  template <class V>
  static bool Approximately(const V& a, const V& b) {
    return AllPairs(Widen(a), Widen(b), &Mathf::Approximately);
  }
  template <class V>
  static bool NearlyEqual(const V& a, const V& b, const MeshTolerance& tolerance) {
    return AllPairs(Widen(a), Widen(b), [&](float x, float y) { return MeshMath::NearlyEqual(x, y, tolerance); });
  }
  static Vector3 Reflect(const Vector3& v, const Vector3& normal);  // `normal` can have any length

 private:
  static Vector4 Widen(const Vector2& v) { return {v.X, v.Y}; }
  static Vector4 Widen(const Vector4& v) { return v; }
  static bool AllPairs(const Vector4& a, const Vector4& b, const auto& agree) {
    return agree(a.X, b.X) && agree(a.Y, b.Y) && agree(a.Z, b.Z) && agree(a.W, b.W);
  }
};

struct ProjectionRotation {
  /// Returns the rotation of a projector in the given direction: its box extends along -y.
  static Quaternion Look(const Vector3& forward, const Vector3& up) {
    return Quaternion::LookRotation(forward, up) * Quaternion::Euler(-90, 0, 0);
  }
};

}  // namespace game
