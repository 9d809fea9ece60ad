#pragma once

#include "framework/framework.h"
#include "platform/graphics/mesh.h"

namespace game {

struct MathUtil {
  static constexpr float TwoPi = 6.2831855f;

  static constexpr int Sign(float x) { return x < 0 ? -1 : x > 0 ? 1 : 0; }
  static constexpr int DeadZoneSign(float a, float zone) { return a < -zone ? -1 : a > zone ? 1 : 0; }
  static constexpr int BitAt(int a, int shift) { return (a >> (shift & 31)) & 1; }
  static constexpr float SnapTo(float a, float b, float eps) { return b - eps < a && a < b + eps ? b : a; }
  static bool ApproxEqual(float a, float b, float eps) { return eps > std::fabs(a - b); }
  static bool ApproxEqualVector(const Vector3& a, const Vector3& b, float eps);  // compares each coordinate

  static float WrapAngleDegrees(float x);      // to a value from -180 to below 180
  static float WrapAngleRadians(float x);      // to a value from -pi to pi
  static float WrapAngleRadiansOnce(float x);  // adds or subtracts one turn at most
  static double RoundToCents(double x);        // halves are rounded to the even cent

  // Velocity in radians per second.
  static Quaternion IntegrateRotation(const Quaternion& q, const Vector3& velocity, float dt);
  // Rotations as matrices; their last row and column are zeros.
  static Matrix4x4 AxisAngleMatrix(const Vector3& axis, float angle);  // radians, about an axis of length 1
  static Matrix4x4 EulerMatrix(const Vector3& angles);                 // radians: about x, then y, then z
  static Vector3 MatrixToEuler(const Matrix4x4& m);                    // degrees

  // Convert a point from the object's space to world space, and back.
  static Vector3 TransformPoint(const Vector3& p, const Ref<GameObject>& object);
  static Vector3 InverseTransformPoint(const Vector3& p, const Ref<GameObject>& object);

  static Ref<Mesh> ConvexHullMesh(std::span<const Vector3> points);  // empty if the points span no volume
};

}  // namespace game
