/*
 * Defines vectors of two, three and four floats as plain values, with arithmetic that mostly works
 * at compile time. Each type has two kinds of equality: == accepts tiny differences, while Equals
 * compares the components exactly and treats NaN as equal to NaN. Shorter vectors convert to
 * Vector3 or Vector4 implicitly by filling up with zeros, but dropping components takes an
 * explicit cast. Directions go through Normalized(), which yields zero instead of dividing by a
 * tiny length. The constants are declared in the types and defined below them, once the types are
 * complete.
 */
#pragma once

#include <string>
#include <string_view>

#include "platform/core/fields.h"
#include "platform/core/mathf.h"

namespace platform {

namespace vectors {
// At or below this length Normalized() returns zero and SlerpUnclamped blends linearly.
inline constexpr float ShortestLength = 1e-5f;  // shorter vectors have no direction
inline constexpr float SameSqrDistance = 9.99999944e-11f;
// Only NaN differs from itself, so the second part is true for two NaNs. 0 and -0 are the same
// too.
constexpr bool Same(float a, float b) { return a == b || (a != a && b != b); }
}  // namespace vectors

// Small enough to be passed by value, unlike the larger vectors below, which are passed by
// reference.
struct Vector2 {
  float X = 0, Y = 0;
  RECORD(X, Y)

  constexpr Vector2() = default;
  constexpr Vector2(float x, float y) : X(x), Y(y) {}

  // Only declared here, because a type is incomplete inside its own body and cannot have constexpr
  // members of itself there.
  static const Vector2 Zero, One, Up, Down, Left, Right;

  friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.X + b.X, a.Y + b.Y}; }
  friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.X - b.X, a.Y - b.Y}; }
  friend constexpr Vector2 operator-(Vector2 a) { return {-a.X, -a.Y}; }
  friend constexpr Vector2 operator*(Vector2 a, float f) { return {a.X * f, a.Y * f}; }
  friend constexpr Vector2 operator*(float f, Vector2 a) { return a * f; }
  // Multiplies component by component. The larger vectors have no such operator and offer Scale
  // instead.
  friend constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.X * b.X, a.Y * b.Y}; }
  friend constexpr Vector2 operator/(Vector2 a, float f) { return {a.X / f, a.Y / f}; }
  // There is no test for zero: a zero component in b gives infinity or NaN in that component.
  friend constexpr Vector2 operator/(Vector2 a, Vector2 b) { return {a.X / b.X, a.Y / b.Y}; }
  constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
  constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
  constexpr Vector2& operator*=(float f) { return *this = *this * f; }
  constexpr Vector2& operator/=(float f) { return *this = *this / f; }
  // Not transitive: a may equal b and b equal c while a and c differ. A vector with NaN or
  // infinity does not even equal itself, because the difference is NaN; use Equals where that
  // matters, for example for keys.
  friend constexpr bool operator==(Vector2 a, Vector2 b) { return (a - b).SqrMagnitude() < vectors::SameSqrDistance; }
  constexpr bool Equals(Vector2 b) const { return vectors::Same(X, b.X) && vectors::Same(Y, b.Y); }

  constexpr float SqrMagnitude() const { return X * X + Y * Y; }
  float Magnitude() const { return std::sqrt(SqrMagnitude()); }
  // Callers can compare the result's SqrMagnitude with 0 to find out that there was no direction.
  Vector2 Normalized() const {
    float length = Magnitude();
    return length > vectors::ShortestLength ? *this / length : Vector2();
  }
  void Normalize() { *this = Normalized(); }

  static constexpr float Dot(Vector2 a, Vector2 b) { return a.X * b.X + a.Y * b.Y; }
  static float Distance(Vector2 a, Vector2 b) { return (a - b).Magnitude(); }
  // Between 0 and 180 degrees, whatever the order of the arguments; 0 if the vectors are too
  // short.
  static float Angle(Vector2 from, Vector2 to);
  static float SignedAngle(Vector2 from, Vector2 to);  // positive if counter-clockwise
  // Clamps t, so the result stays between a and b: t = 1.5 gives b, up to rounding.
  static constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * Mathf::Clamp01(t); }
  // Stops at the target instead of passing it; a negative step moves away from it.
  static Vector2 MoveTowards(Vector2 current, Vector2 target, float step);
  // Reads and changes velocity, so the caller must keep one variable per movement and pass it
  // again in the next call. It is set to zero when the target would be passed.
  static Vector2 SmoothDamp(Vector2 current, Vector2 target, Vector2& velocity, float smoothTime, float maxSpeed,
                            float seconds);
  // The normal must have length 1. (1, -1) on the normal (0, 1) has a dot product of -1 and
  // becomes (1, 1).
  static constexpr Vector2 Reflect(Vector2 v, Vector2 normal) { return v - normal * (2 * Dot(normal, v)); }
  static constexpr Vector2 Scale(Vector2 a, Vector2 b) { return a * b; }
  // Chooses for each component separately, so the result may be neither a nor b: (1, 5) and (3, 2)
  // give (1, 2). If a component is NaN in either vector, the one of b is taken.
  static constexpr Vector2 Min(Vector2 a, Vector2 b) { return {a.X < b.X ? a.X : b.X, a.Y < b.Y ? a.Y : b.Y}; }
  static constexpr Vector2 Max(Vector2 a, Vector2 b) { return {a.X > b.X ? a.X : b.X, a.Y > b.Y ? a.Y : b.Y}; }

  std::string ToText(std::string_view format = "F2") const;  // "(1.00, 2.50)"
};

struct Vector3 {
  float X = 0, Y = 0, Z = 0;
  RECORD(X, Y, Z)

  constexpr Vector3() = default;
  constexpr Vector3(float x, float y, float z = 0) : X(x), Y(y), Z(z) {}
  // Implicit, so a Vector2 can be passed or added where a Vector3 is expected. The way back is
  // explicit because it loses Z.
  constexpr Vector3(Vector2 v, float z = 0) : X(v.X), Y(v.Y), Z(z) {}
  constexpr explicit operator Vector2() const { return {X, Y}; }

  static const Vector3 Zero, One, Up, Down, Left, Right, Forward, Back;

  friend constexpr Vector3 operator+(const Vector3& a, const Vector3& b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
  friend constexpr Vector3 operator-(const Vector3& a, const Vector3& b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
  friend constexpr Vector3 operator-(const Vector3& a) { return {-a.X, -a.Y, -a.Z}; }
  friend constexpr Vector3 operator*(const Vector3& a, float f) { return {a.X * f, a.Y * f, a.Z * f}; }
  friend constexpr Vector3 operator*(float f, const Vector3& a) { return a * f; }
  friend constexpr Vector3 operator/(const Vector3& a, float f) { return {a.X / f, a.Y / f, a.Z / f}; }
  constexpr Vector3& operator+=(const Vector3& b) { return *this = *this + b; }
  constexpr Vector3& operator-=(const Vector3& b) { return *this = *this - b; }
  constexpr Vector3& operator*=(float f) { return *this = *this * f; }
  constexpr Vector3& operator/=(float f) { return *this = *this / f; }
  friend constexpr bool operator==(const Vector3& a, const Vector3& b) {
    return (a - b).SqrMagnitude() < vectors::SameSqrDistance;
  }
  constexpr bool Equals(const Vector3& b) const {
    return vectors::Same(X, b.X) && vectors::Same(Y, b.Y) && vectors::Same(Z, b.Z);
  }

  constexpr float SqrMagnitude() const { return X * X + Y * Y + Z * Z; }
  float Magnitude() const { return std::sqrt(SqrMagnitude()); }
  Vector3 Normalized() const {
    float length = Magnitude();
    return length > vectors::ShortestLength ? *this / length : Vector3();
  }
  void Normalize() { *this = Normalized(); }

  static constexpr float Dot(const Vector3& a, const Vector3& b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
  // The order matters: Cross(Right, Up) is Forward, and Cross(Up, Right) is Back. Parallel vectors
  // give zero.
  static constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
    return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
  }
  static float Distance(const Vector3& a, const Vector3& b) { return (a - b).Magnitude(); }
  static float Angle(const Vector3& from, const Vector3& to);
  // Positive if the cross product of from and to points to the same side as axis: from Right to Up
  // around Forward is +90 degrees.
  static float SignedAngle(const Vector3& from, const Vector3& to, const Vector3& axis);
  static constexpr Vector3 Lerp(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * Mathf::Clamp01(t); }
  static Vector3 Slerp(const Vector3& a, const Vector3& b, float t) { return SlerpUnclamped(a, b, Mathf::Clamp01(t)); }
  // Rotates the direction and interpolates the length.
  static Vector3 SlerpUnclamped(const Vector3& a, const Vector3& b, float t);
  static Vector3 MoveTowards(const Vector3& current, const Vector3& target, float step);
  static Vector3 SmoothDamp(const Vector3& current, const Vector3& target, Vector3& velocity, float smoothTime,
                            float maxSpeed, float seconds);
  // The part of v along onto, which need not have length 1: (3, 4, 0) onto (2, 0, 0) gives (3, 0,
  // 0). A nearly zero onto gives zero.
  static Vector3 Project(const Vector3& v, const Vector3& onto);
  // The rest of v after Project: for the same vectors (0, 4, 0). A nearly zero normal leaves v as
  // it is.
  static Vector3 ProjectOnPlane(const Vector3& v, const Vector3& normal);
  static constexpr Vector3 Reflect(const Vector3& v, const Vector3& normal) {
    return v - normal * (2 * Dot(normal, v));
  }
  static constexpr Vector3 Scale(const Vector3& a, const Vector3& b) { return {a.X * b.X, a.Y * b.Y, a.Z * b.Z}; }
  static constexpr Vector3 Min(const Vector3& a, const Vector3& b) {
    return {a.X < b.X ? a.X : b.X, a.Y < b.Y ? a.Y : b.Y, a.Z < b.Z ? a.Z : b.Z};
  }
  static constexpr Vector3 Max(const Vector3& a, const Vector3& b) {
    return {a.X > b.X ? a.X : b.X, a.Y > b.Y ? a.Y : b.Y, a.Z > b.Z ? a.Z : b.Z};
  }
  // Changes both arguments to unit vectors at right angles. The normal keeps its direction and the
  // tangent gives way; if one has no usable direction, a substitute is chosen.
  static void OrthoNormalize(Vector3& normal, Vector3& tangent);

  std::string ToText(std::string_view format = "F2") const;  // "(1.00, 2.50, 0.00)"
};

struct Vector4 {
  float X = 0, Y = 0, Z = 0, W = 0;
  RECORD(X, Y, Z, W)

  constexpr Vector4() = default;
  constexpr Vector4(float x, float y, float z = 0, float w = 0) : X(x), Y(y), Z(z), W(w) {}
  // W defaults to 0, with which a matrix does not apply its translation. Points to be projected
  // need W = 1, as in Camera::WorldToViewportPoint.
  constexpr Vector4(const Vector3& v, float w = 0) : X(v.X), Y(v.Y), Z(v.Z), W(w) {}
  // Drops W without dividing by it; a projected point must be divided first.
  constexpr explicit operator Vector3() const { return {X, Y, Z}; }
  constexpr explicit operator Vector2() const { return {X, Y}; }

  static const Vector4 Zero, One;

  friend constexpr Vector4 operator+(const Vector4& a, const Vector4& b) {
    return {a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.W + b.W};
  }
  friend constexpr Vector4 operator-(const Vector4& a, const Vector4& b) {
    return {a.X - b.X, a.Y - b.Y, a.Z - b.Z, a.W - b.W};
  }
  friend constexpr Vector4 operator-(const Vector4& a) { return {-a.X, -a.Y, -a.Z, -a.W}; }
  friend constexpr Vector4 operator*(const Vector4& a, float f) { return {a.X * f, a.Y * f, a.Z * f, a.W * f}; }
  friend constexpr Vector4 operator*(float f, const Vector4& a) { return a * f; }
  friend constexpr Vector4 operator/(const Vector4& a, float f) { return {a.X / f, a.Y / f, a.Z / f, a.W / f}; }
  constexpr Vector4& operator+=(const Vector4& b) { return *this = *this + b; }
  constexpr Vector4& operator-=(const Vector4& b) { return *this = *this - b; }
  constexpr Vector4& operator*=(float f) { return *this = *this * f; }
  constexpr Vector4& operator/=(float f) { return *this = *this / f; }
  friend constexpr bool operator==(const Vector4& a, const Vector4& b) {
    return (a - b).SqrMagnitude() < vectors::SameSqrDistance;
  }
  constexpr bool Equals(const Vector4& b) const {
    return vectors::Same(X, b.X) && vectors::Same(Y, b.Y) && vectors::Same(Z, b.Z) && vectors::Same(W, b.W);
  }

  // W counts like the other components, also for Normalized and Distance.
  constexpr float SqrMagnitude() const { return Dot(*this, *this); }
  float Magnitude() const { return std::sqrt(SqrMagnitude()); }
  Vector4 Normalized() const {
    float length = Magnitude();
    return length > vectors::ShortestLength ? *this / length : Vector4();
  }
  void Normalize() { *this = Normalized(); }

  static constexpr float Dot(const Vector4& a, const Vector4& b) {
    return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W;
  }
  static float Distance(const Vector4& a, const Vector4& b) { return (a - b).Magnitude(); }
  static constexpr Vector4 Lerp(const Vector4& a, const Vector4& b, float t) { return a + (b - a) * Mathf::Clamp01(t); }
  static constexpr Vector4 Scale(const Vector4& a, const Vector4& b) {
    return {a.X * b.X, a.Y * b.Y, a.Z * b.Z, a.W * b.W};
  }

  std::string ToText(std::string_view format = "F2") const;
};

// Inline constexpr definitions can stand in a header and are set before any code runs, so
// initializers of other static objects can use them.
inline constexpr Vector2 Vector2::Zero{0, 0}, Vector2::One{1, 1}, Vector2::Up{0, 1}, Vector2::Down{0, -1},
    Vector2::Left{-1, 0}, Vector2::Right{1, 0};
inline constexpr Vector3 Vector3::Zero{0, 0, 0}, Vector3::One{1, 1, 1}, Vector3::Up{0, 1, 0}, Vector3::Down{0, -1, 0},
    Vector3::Left{-1, 0, 0}, Vector3::Right{1, 0, 0}, Vector3::Forward{0, 0, 1}, Vector3::Back{0, 0, -1};
inline constexpr Vector4 Vector4::Zero{0, 0, 0, 0}, Vector4::One{1, 1, 1, 1};

// These specializations stand next to the types because they must be declared before the first use
// that would instantiate the general template.
template <>
struct KindFor<Vector2> : ValueKind<Vector2> {};
template <>
struct KindFor<Vector3> : ValueKind<Vector3> {};
template <>
struct KindFor<Vector4> : ValueKind<Vector4> {};

}  // namespace platform
