#include "platform/core/quaternion.h"

namespace platform {
namespace {

constexpr double Pi = 3.14159265358979323846;

/// Returns the rotation whose matrix has these columns. They must be perpendicular to each other.
Quaternion FromAxes(const Vector3& x, const Vector3& y, const Vector3& z) {
  // Calculates one component from the diagonal. The other three are divided by it, so it must not be small.
  float trace = x.X + y.Y + z.Z;
  if (trace > 0) {
    float s = std::sqrt(trace + 1) * 2;
    return {(y.Z - z.Y) / s, (z.X - x.Z) / s, (x.Y - y.X) / s, s / 4};
  }
  if (x.X >= y.Y && x.X >= z.Z) {
    float s = std::sqrt(1 + x.X - y.Y - z.Z) * 2;
    return {s / 4, (x.Y + y.X) / s, (z.X + x.Z) / s, (y.Z - z.Y) / s};
  }
  if (y.Y >= z.Z) {
    float s = std::sqrt(1 + y.Y - x.X - z.Z) * 2;
    return {(x.Y + y.X) / s, s / 4, (y.Z + z.Y) / s, (z.X - x.Z) / s};
  }
  float s = std::sqrt(1 + z.Z - x.X - y.Y) * 2;
  return {(z.X + x.Z) / s, (y.Z + z.Y) / s, s / 4, (x.Y - y.X) / s};
}

/// Converts radians to degrees in [0, 360).
float ToDegrees(double radians) {
  auto degrees = static_cast<float>(radians * (180 / Pi));
  if (degrees < 0) degrees += 360;
  return degrees < 360 ? degrees : 0;
}

}  // namespace

Quaternion Quaternion::Euler(float x, float y, float z) {
  double a = x * (Pi / 360), b = y * (Pi / 360), c = z * (Pi / 360);  // half angles
  double sx = std::sin(a), cx = std::cos(a), sy = std::sin(b), cy = std::cos(b), sz = std::sin(c), cz = std::cos(c);
  return {static_cast<float>(cy * sx * cz + sy * cx * sz), static_cast<float>(sy * cx * cz - cy * sx * sz),
          static_cast<float>(cy * cx * sz - sy * sx * cz), static_cast<float>(cy * cx * cz + sy * sx * sz)};
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
  Vector3 unit = axis.Normalized();
  if (unit.SqrMagnitude() == 0) return Identity;
  double half = degrees * (Pi / 360);
  unit = unit * static_cast<float>(std::sin(half));
  return {unit.X, unit.Y, unit.Z, static_cast<float>(std::cos(half))};
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up) {
  Vector3 z = forward.Normalized();
  if (z.SqrMagnitude() == 0) return Identity;
  Vector3 x = Vector3::Cross(up.Normalized(), z).Normalized();
  if (x.SqrMagnitude() == 0) return FromToRotation(Vector3::Forward, z);
  return FromAxes(x, Vector3::Cross(z, x), z).Normalized();
}

Quaternion Quaternion::FromToRotation(const Vector3& from, const Vector3& to) {
  Vector3 a = from.Normalized(), b = to.Normalized();
  if (a.SqrMagnitude() == 0 || b.SqrMagnitude() == 0) return Identity;
  // The half-way vector h gives the half angle: cos = a·h, axis · sin = a × h.
  Vector3 half = (a + b).Normalized();
  if (half.SqrMagnitude() == 0) {  // opposite directions: half a turn about any perpendicular axis
    Vector3 axis;
    Vector3::OrthoNormalize(a, axis);
    return {axis.X, axis.Y, axis.Z, 0};
  }
  Vector3 axis = Vector3::Cross(a, half);
  return Quaternion(axis.X, axis.Y, axis.Z, Vector3::Dot(a, half)).Normalized();
}

Quaternion Quaternion::SlerpUnclamped(const Quaternion& a, const Quaternion& b, float t) {
  float cosine = Dot(a, b), side = cosine < 0 ? -1.0f : 1.0f;  // q and -q are the same rotation: use the nearer one
  float wa = 1 - t, wb = t;
  if (cosine * side < 0.9995f) {  // for smaller angles, linear interpolation is exact enough
    float angle = std::acos(cosine * side), sine = std::sin(angle);
    wa = std::sin(angle * wa) / sine;
    wb = std::sin(angle * wb) / sine;
  }
  wb *= side;
  return Quaternion(a.X * wa + b.X * wb, a.Y * wa + b.Y * wb, a.Z * wa + b.Z * wb, a.W * wa + b.W * wb).Normalized();
}

float Quaternion::Angle(const Quaternion& a, const Quaternion& b) {
  float cosine = std::fabs(Dot(a, b));
  return cosine > 0.999999f ? 0 : std::acos(cosine) * 2 * Mathf::Rad2Deg;
}

Vector3 Quaternion::EulerAngles() const {
  double x = X, y = Y, z = Z, w = W, sqrLength = x * x + y * y + z * z + w * w;
  if (!(sqrLength > 0)) return {};
  double s = 2 / sqrLength;
  // The rotation matrix is Ry · Rx · Rz: its third column is (sin y cos x, -sin x, cos y cos x), its second row
  // (cos x sin z, cos x cos z, -sin x).
  double sinYcosX = s * (x * z + w * y), cosYcosX = 1 - s * (x * x + y * y), sinX = s * (w * x - y * z);
  double cosX = std::hypot(sinYcosX, cosYcosX);
  if (cosX < 1e-6) {  // looks straight up or down: y and z turn about the same axis, so z is set to 0
    return {ToDegrees(std::atan2(sinX, cosX)), ToDegrees(std::atan2(s * (w * y - x * z), 1 - s * (y * y + z * z))), 0};
  }
  return {ToDegrees(std::atan2(sinX, cosX)), ToDegrees(std::atan2(sinYcosX, cosYcosX)),
          ToDegrees(std::atan2(s * (x * y + w * z), 1 - s * (x * x + z * z)))};
}

std::string Quaternion::ToText(std::string_view format) const { return Vector4(X, Y, Z, W).ToText(format); }

}  // namespace platform
