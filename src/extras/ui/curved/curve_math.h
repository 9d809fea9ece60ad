#pragma once

#include "framework/framework.h"

namespace game {

struct CurveMath {
  static constexpr float DegreesToRadians = Mathf::Pi / 180;

  /// Maps a value linearly from one range to another.
  static float Remap(float v, float from1, float from2, float to1, float to2) {
    return (v - from1) / (from2 - from1) * (to2 - to1) + to1;
  }
  /// Maps a value, and clamps the result to the second range.
  static float RemapClamped(float v, float from1, float from2, float to1, float to2) {
    return Mathf::Clamp(Remap(v, from1, from2, to1, to2), to1, to2);
  }
  static Vector2 Abs(const Vector2& v) { return {std::fabs(v.X), std::fabs(v.Y)}; }
  static Vector3 WithX(const Vector3& v, float x) { return {x, v.Y, v.Z}; }
  static Vector3 WithY(const Vector3& v, float y) { return {v.X, y, v.Z}; }
  static Vector3 WithZ(const Vector3& v, float z) { return {v.X, v.Y, z}; }
  static Vector2 WithX(const Vector2& v, float x) { return {x, v.Y}; }
  static Vector2 WithY(const Vector2& v, float y) { return {v.X, y}; }
  static bool AlmostEqual(const Vector3& a, const Vector3& b, double threshold) {  // `threshold` is a squared distance
    return threshold > (a - b).SqrMagnitude();
  }
  static void ResetLocal(const Ref<Transform>& transform) {
    transform->SetLocalPosition(Vector3::Zero);
    transform->SetLocalRotation(Quaternion::Identity);
    transform->SetLocalScale(Vector3::One);
  }
};

enum class CurveShape { Cylinder = 0, Ring = 1, Sphere = 2, VerticalCylinder = 3 };

/// The surface to which a flat canvas is bent, in the canvas's local space.
struct CurvedSurface {
  float Angle = 0;  // degrees that the whole width covers
  float Radius = 0;
  Vector2 Size;
  float VerticalAngle = 0;                 // for spheres
  float InnerRadius = 0, OuterRadius = 0;  // for rings
  bool RingFlipped = false;
  bool KeepProportions = true;  // the middle of the canvas keeps its position

  Vector3 OnCylinder(const Vector3& p) const;
  Vector3 OnVerticalCylinder(const Vector3& p) const;
  Vector3 OnRing(const Vector3& p) const;
  Vector3 OnSphere(const Vector3& p, float distance, float centre) const;  // relative to the middle of the sphere
};

}  // namespace game
