/*
 * Represents rotations as four floats, with builders from angles, axes and directions, and
 * operators that combine rotations or turn vectors. The formulas expect unit length, which nothing
 * enforces: the constructor stores what it is given, and Normalized restores the length after
 * arithmetic has drifted.
 */
#pragma once

#include "platform/core/vector.h"

namespace platform {

/// A rotation. The default is all zeros, which is not a rotation: use Identity.
struct Quaternion {
  float X = 0, Y = 0, Z = 0, W = 0;
  RECORD(X, Y, Z, W)

  constexpr Quaternion() = default;
  constexpr Quaternion(float x, float y, float z, float w) : X(x), Y(y), Z(z), W(w) {}

  static const Quaternion Identity;

  static Quaternion Euler(float x, float y, float z);  // degrees: about z, then x, then y
  static Quaternion Euler(const Vector3& degrees) { return Euler(degrees.X, degrees.Y, degrees.Z); }
  static Quaternion AngleAxis(float degrees, const Vector3& axis);
  static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3::Up);
  static Quaternion FromToRotation(const Vector3& from, const Vector3& to);
  static Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t) {
    return SlerpUnclamped(a, b, Mathf::Clamp01(t));
  }
  static Quaternion SlerpUnclamped(const Quaternion& a, const Quaternion& b, float t);
  // Flips the axis and keeps the angle. This is the inverse only for unit length, since nothing is
  // divided by the squared length.
  static constexpr Quaternion Inverse(const Quaternion& q) { return {-q.X, -q.Y, -q.Z, q.W}; }
  static float Angle(const Quaternion& a, const Quaternion& b);
  static constexpr float Dot(const Quaternion& a, const Quaternion& b) {
    return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W;
  }

  Vector3 EulerAngles() const;     // each in [0, 360)
  Quaternion Normalized() const {  // returns the identity for all zeros
    float length = std::sqrt(Dot(*this, *this));
    return length > 0 ? Quaternion(X / length, Y / length, Z / length, W / length) : Quaternion(0, 0, 0, 1);
  }

  // The product turns by b first, then by a, so the order of the operands matters.
  friend constexpr Quaternion operator*(const Quaternion& a, const Quaternion& b) {
    return {a.W * b.X + a.X * b.W + a.Y * b.Z - a.Z * b.Y, a.W * b.Y + a.Y * b.W + a.Z * b.X - a.X * b.Z,
            a.W * b.Z + a.Z * b.W + a.X * b.Y - a.Y * b.X, a.W * b.W - a.X * b.X - a.Y * b.Y - a.Z * b.Z};
  }
  // Expands q into its rotation matrix and multiplies v by it. For half a turn about Y, q is (0,
  // 1, 0, 0), so yy is 2 and (1, 0, 0) becomes (-1, 0, 0).
  friend constexpr Vector3 operator*(const Quaternion& q, const Vector3& v) {
    float x = q.X * 2, y = q.Y * 2, z = q.Z * 2;
    float xx = q.X * x, yy = q.Y * y, zz = q.Z * z, xy = q.X * y, xz = q.X * z, yz = q.Y * z;
    float wx = q.W * x, wy = q.W * y, wz = q.W * z;
    return {(1 - (yy + zz)) * v.X + (xy - wz) * v.Y + (xz + wy) * v.Z,
            (xy + wz) * v.X + (1 - (xx + zz)) * v.Y + (yz - wx) * v.Z,
            (xz - wy) * v.X + (yz + wx) * v.Y + (1 - (xx + yy)) * v.Z};
  }
  // Approximate: unit rotations less than about 0.16 degrees apart count as equal. q and -q
  // compare as different although they turn alike, and the all-zero default does not even equal
  // itself. Equals compares component by component instead.
  friend constexpr bool operator==(const Quaternion& a, const Quaternion& b) { return Dot(a, b) > 0.999999f; }
  constexpr bool Equals(const Quaternion& b) const {
    return vectors::Same(X, b.X) && vectors::Same(Y, b.Y) && vectors::Same(Z, b.Z) && vectors::Same(W, b.W);
  }

  std::string ToText(std::string_view format = "F5") const;
};

inline constexpr Quaternion Quaternion::Identity{0, 0, 0, 1};

template <>
struct KindFor<Quaternion> : ValueKind<Quaternion> {};

}  // namespace platform
