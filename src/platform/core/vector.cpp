/*
 * Carries out the vector operations that are too long for the header: angles, steps towards a
 * target, damping, turning, projection and text. Templates in the anonymous namespace do the
 * shared work for Vector2 and Vector3, and the public functions pass their arguments on to them.
 * Nothing is stored between calls: the velocity of a damped movement belongs to the caller, who
 * hands it in again each time. OrthoNormalize relies on Normalized() returning exactly zero for
 * vectors too short to have a direction.
 */
#include "platform/core/vector.h"

#include "platform/core/text.h"

namespace platform {
namespace {

template <class V>
float AngleBetween(const V& from, const V& to) {
  float lengths = std::sqrt(from.SqrMagnitude() * to.SqrMagnitude());
  // The negated comparison also catches NaN, which would pass a plain "lengths <= limit".
  if (!(lengths > 1e-15f)) return 0;
  // Rounding can push the cosine slightly past 1 or -1, where acos gives NaN, hence the clamp.
  return std::acos(Mathf::Clamp(V::Dot(from, to) / lengths, -1, 1)) * Mathf::Rad2Deg;
}

// A negative step moves away from the target, so its square must not count as arrival. From (0, 0)
// to (3, 4) with step 2, 25 > 4 and the result is (1.2, 1.6).
template <class V>
V StepTowards(const V& current, const V& target, float step) {
  V way = target - current;
  float sqrLength = way.SqrMagnitude();
  if (sqrLength == 0 || (step >= 0 && sqrLength <= step * step)) return target;
  return current + way / std::sqrt(sqrLength) * step;
}

/// Moves towards `target` like a critically damped spring. A polynomial approximates its exponential.
template <class V>
V Damp(const V& current, const V& target, V& velocity, float smoothTime, float maxSpeed, float seconds) {
  smoothTime = smoothTime > 0.0001f ? smoothTime : 0.0001f;
  float stiffness = 2 / smoothTime, x = stiffness * seconds;
  // Close to e^-x: with a smoothTime of 1 and 0.5 seconds, x is 1 and decay is 1 / 2.715 = 0.368.
  float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  V away = current - target;
  // Shortening the distance limits the speed; start then becomes a nearer target on the same line.
  float longest = maxSpeed * smoothTime, length = away.Magnitude();
  if (length > longest) away = away / length * longest;
  V start = current - away;
  V push = (velocity + away * stiffness) * seconds;
  velocity = (velocity - push * stiffness) * decay;
  V result = start + (away + push) * decay;
  if (V::Dot(target - current, result - target) > 0) {  // must not pass the target
    velocity = V();
    return target;
  }
  return result;
}

// Crosses with the axis of the smallest component, which is never nearly parallel to a unit
// vector. (0, 0, 1) gives (0, 1, 0).
Vector3 Perpendicular(const Vector3& unit) {
  float x = std::fabs(unit.X), y = std::fabs(unit.Y), z = std::fabs(unit.Z);
  Vector3 farthest = x <= y && x <= z ? Vector3::Right : y <= z ? Vector3::Up : Vector3::Forward;
  return Vector3::Cross(unit, farthest).Normalized();
}

std::string Join(std::initializer_list<float> values, std::string_view format) {
  std::string text;
  for (float value : values) text += (text.empty() ? "(" : ", ") + FormatNumber(value, format);
  return text + ")";
}

}  // namespace

float Vector2::Angle(Vector2 from, Vector2 to) { return AngleBetween(from, to); }
float Vector2::SignedAngle(Vector2 from, Vector2 to) {
  return AngleBetween(from, to) * Mathf::Sign(from.X * to.Y - from.Y * to.X);
}
Vector2 Vector2::MoveTowards(Vector2 current, Vector2 target, float step) { return StepTowards(current, target, step); }
Vector2 Vector2::SmoothDamp(Vector2 current, Vector2 target, Vector2& velocity, float smoothTime, float maxSpeed,
                            float seconds) {
  return Damp(current, target, velocity, smoothTime, maxSpeed, seconds);
}
std::string Vector2::ToText(std::string_view format) const { return Join({X, Y}, format); }

float Vector3::Angle(const Vector3& from, const Vector3& to) { return AngleBetween(from, to); }
float Vector3::SignedAngle(const Vector3& from, const Vector3& to, const Vector3& axis) {
  return AngleBetween(from, to) * Mathf::Sign(Dot(axis, Cross(from, to)));
}
// Turning (2, 0, 0) towards (0, 4, 0) with t = 0.5 gives 45 degrees and length 3, about (2.12,
// 2.12, 0).
Vector3 Vector3::SlerpUnclamped(const Vector3& a, const Vector3& b, float t) {
  float lengthA = a.Magnitude(), lengthB = b.Magnitude();
  if (lengthA <= vectors::ShortestLength || lengthB <= vectors::ShortestLength) return a + (b - a) * t;
  Vector3 from = a / lengthA, to = b / lengthB;
  float cosine = Dot(from, to);
  Vector3 side = to - from * cosine;  // its length is the sine of the angle
  float sine = side.Magnitude();
  float angle = std::atan2(sine, cosine) * t;
  // Parallel or opposite vectors define no plane to turn in, so a perpendicular direction is
  // chosen.
  side = sine > vectors::ShortestLength ? side / sine : Perpendicular(from);
  return (from * std::cos(angle) + side * std::sin(angle)) * (lengthA + (lengthB - lengthA) * t);
}
Vector3 Vector3::MoveTowards(const Vector3& current, const Vector3& target, float step) {
  return StepTowards(current, target, step);
}
Vector3 Vector3::SmoothDamp(const Vector3& current, const Vector3& target, Vector3& velocity, float smoothTime,
                            float maxSpeed, float seconds) {
  return Damp(current, target, velocity, smoothTime, maxSpeed, seconds);
}
Vector3 Vector3::Project(const Vector3& v, const Vector3& onto) {
  float sqrLength = onto.SqrMagnitude();
  return sqrLength < Mathf::Epsilon ? Zero : onto * (Dot(v, onto) / sqrLength);
}
Vector3 Vector3::ProjectOnPlane(const Vector3& v, const Vector3& normal) { return v - Project(v, normal); }
void Vector3::OrthoNormalize(Vector3& normal, Vector3& tangent) {
  // The normal comes first, because removing its share from the tangent requires unit length.
  normal.Normalize();
  if (normal.SqrMagnitude() == 0) normal = Right;
  tangent = (tangent - normal * Dot(normal, tangent)).Normalized();
  if (tangent.SqrMagnitude() == 0) tangent = Perpendicular(normal);
}
std::string Vector3::ToText(std::string_view format) const { return Join({X, Y, Z}, format); }

std::string Vector4::ToText(std::string_view format) const { return Join({X, Y, Z, W}, format); }

}  // namespace platform
