/*
 * Compares and wraps angles, rounds amounts, converts between rotations and matrices, and builds a
 * mesh around points. The matrix functions share one layout, in which each inner list is a column,
 * and MatrixToEuler reads back the angles that EulerMatrix put in, though in degrees instead of
 * radians.
 */
#include "services/math/math_util.h"

#include "platform/physics/physics.h"

namespace game {

bool MathUtil::ApproxEqualVector(const Vector3& a, const Vector3& b, float eps) {
  return ApproxEqual(a.X, b.X, eps) && ApproxEqual(a.Y, b.Y, eps) && ApproxEqual(a.Z, b.Z, eps);
}

// The inner fmod gives a value between -360 and 360, and adding 540 makes it positive, so the
// outer fmod cannot return a negative one. For 190 the steps are 730, 10 and -170; exactly 180
// becomes -180.
float MathUtil::WrapAngleDegrees(float x) { return std::fmod(std::fmod(x, 360.0f) + 540, 360.0f) - 180; }

// After fmod the angle is less than one turn from zero, so a single correction is enough.
float MathUtil::WrapAngleRadians(float x) { return WrapAngleRadiansOnce(std::fmod(x, TwoPi)); }

float MathUtil::WrapAngleRadiansOnce(float x) {
  if (x < -Mathf::Pi) return x + TwoPi;
  if (x > Mathf::Pi) return x - TwoPi;
  return x;
}

// The even cent comes from the default rounding mode of nearbyint: 0.125 gives 12.5, then 12, then
// 0.12.
double MathUtil::RoundToCents(double x) { return std::nearbyint(x * 100) / 100; }

Quaternion MathUtil::IntegrateRotation(const Quaternion& q, const Vector3& velocity, float dt) {
  // Half of this product is the change of q during dt. The velocity stands on the left of q, so it
  // is given in the outer space and not in the turned one.
  const Quaternion turn = Quaternion(velocity.X * dt, velocity.Y * dt, velocity.Z * dt, 0) * q;
  // Adding the change is a first-order step that makes the quaternion slightly longer, so it is
  // normalized again. The result is accurate only for small turns per step.
  return Quaternion(q.X + 0.5f * turn.X, q.Y + 0.5f * turn.Y, q.Z + 0.5f * turn.Z, q.W + 0.5f * turn.W).Normalized();
}

// A quarter turn about z has c = 0, s = 1 and t = 1, so the first list is {0, 1, 0, 0}: the x axis
// turns to the y axis. An axis of another length would distort the result.
Matrix4x4 MathUtil::AxisAngleMatrix(const Vector3& axis, float angle) {
  const float c = std::cos(angle), s = std::sin(angle), t = 1 - c;
  const auto [x, y, z] = std::array{axis.X, axis.Y, axis.Z};
  return {{t * x * x + c, t * x * y + s * z, t * x * z - s * y, 0},
          {t * x * y - s * z, t * y * y + c, t * y * z + s * x, 0},
          {t * x * z + s * y, t * y * z - s * x, t * z * z + c, 0},
          {}};
}

Matrix4x4 MathUtil::EulerMatrix(const Vector3& angles) {
  const float cx = std::cos(angles.X), sx = std::sin(angles.X);
  const float cy = std::cos(angles.Y), sy = std::sin(angles.Y);
  const float cz = std::cos(angles.Z), sz = std::sin(angles.Z);
  return {{cz * cy, sz * cy, -sy, 0},
          {cz * sy * sx - sz * cx, sz * sy * sx + cz * cx, cy * sx, 0},
          {cz * sy * cx + sz * sx, sz * sy * cx - cz * sx, cy * cx, 0},
          {}};
}

// M20 holds minus the sine of y, and the arguments of each atan2 share the factor cos y, which
// cancels out. At -1 or 1 that factor is 0, so the other case takes z from M01 and M11. The strict
// bounds also keep asin within its domain if rounding pushes M20 past 1.
Vector3 MathUtil::MatrixToEuler(const Matrix4x4& m) {
  // After a quarter turn about y, x and z turn about the same axis. The angle about x is then 0.
  const Vector3 radians = -1 < m.M20 && m.M20 < 1
                              ? Vector3(std::atan2(m.M21, m.M22), -std::asin(m.M20), std::atan2(m.M10, m.M00))
                              : Vector3(0, m.M20 <= -1 ? Mathf::Pi / 2 : -Mathf::Pi / 2, std::atan2(-m.M01, m.M11));
  return radians * Mathf::Rad2Deg;
}

Vector3 MathUtil::TransformPoint(const Vector3& p, const Ref<GameObject>& object) {
  return object->GetTransform()->LocalToWorldMatrix().MultiplyPoint3x4(p);
}
Vector3 MathUtil::InverseTransformPoint(const Vector3& p, const Ref<GameObject>& object) {
  return object->GetTransform()->WorldToLocalMatrix().MultiplyPoint3x4(p);
}

Ref<Mesh> MathUtil::ConvexHullMesh(std::span<const Vector3> points) {
  std::vector<int> triangles = Physics::ConvexHull(points);
  // Index of each point in the mesh; -1 if the hull does not need the point.
  std::vector<int> places(points.size(), -1);
  std::vector<Vector3> corners;
  // The indexes are rewritten in place, from places in `points` to places in `corners`, in order
  // of first use: 5, 2, 9, 5 becomes 0, 1, 2, 0. Corners shared by triangles are thus stored once.
  for (int& index : triangles) {
    if (places[index] < 0) {
      places[index] = static_cast<int>(corners.size());
      corners.push_back(points[index]);
    }
    index = places[index];
  }
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices(std::move(corners));
  mesh->SetTriangles(std::move(triangles));
  return mesh;
}

}  // namespace game
