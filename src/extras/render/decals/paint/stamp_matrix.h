#pragma once

#include "framework/framework.h"

namespace game {

/// An affine transformation in 2D. A point is the column (x, y, 1).
struct Matrix3x3 {
  float M00 = 0, M10 = 0, M20 = 0;
  float M01 = 0, M11 = 0, M21 = 0;
  float M02 = 0, M12 = 0, M22 = 0;

  static constexpr Matrix3x3 Identity() { return Scale(1, 1); }
  static constexpr Matrix3x3 Translate(float x, float y) { return {1, 0, 0, 0, 1, 0, x, y, 1}; }
  static constexpr Matrix3x3 Scale(float x, float y) { return {x, 0, 0, 0, y, 0, 0, 0, 1}; }
  static Matrix3x3 Rotate(float radians) {  // clockwise
    const float cos = std::cos(radians), sin = std::sin(radians);
    return {cos, -sin, 0, sin, cos, 0, 0, 0, 1};
  }

  constexpr Vector2 MultiplyPoint(float x, float y) const { return {M00 * x + M01 * y + M02, M10 * x + M11 * y + M12}; }
  constexpr Vector2 MultiplyPoint(const Vector2& point) const { return MultiplyPoint(point.X, point.Y); }

  constexpr Matrix3x3 Multiply(const Matrix3x3& right) const {
    const Matrix4x4 m = ToMatrix4x4() * right.ToMatrix4x4();
    return {m.M00, m.M10, m.M20, m.M01, m.M11, m.M21, m.M02, m.M12, m.M22};
  }

  /// Returns the identity if there is no inverse.
  constexpr Matrix3x3 Inverse() const {
    // The rows of the inverse are the cross products of the columns, divided by the determinant.
    const Vector3 x(M00, M10, M20), y(M01, M11, M21), z(M02, M12, M22);
    const float determinant = Vector3::Dot(x, Vector3::Cross(y, z));
    if (determinant == 0) return Identity();
    const Vector3 a = Vector3::Cross(y, z) / determinant, b = Vector3::Cross(z, x) / determinant,
                  c = Vector3::Cross(x, y) / determinant;
    return {a.X, b.X, c.X, a.Y, b.Y, c.Y, a.Z, b.Z, c.Z};
  }

  /// Copies this matrix to the upper left block, so that the translation stays in the third column.
  constexpr Matrix4x4 ToMatrix4x4() const {
    return {{M00, M10, M20, 0}, {M01, M11, M21, 0}, {M02, M12, M22, 0}, {0, 0, 0, 1}};
  }
};

/// A rectangle of pixels, excluding the maxima.
struct PixelRect {
  int XMin = 0, XMax = 0, YMin = 0, YMax = 0;

  static constexpr PixelRect Empty() { return {}; }
  constexpr int Width() const { return XMax - XMin; }
  constexpr int Height() const { return YMax - YMin; }
  constexpr bool HasArea() const { return XMin != XMax && YMin != YMax; }

  constexpr void Encapsulate(const PixelRect& other) {
    Widen(XMin, XMax, other.XMin, other.XMax);
    Widen(YMin, YMax, other.YMin, other.YMax);
  }
  constexpr void EncapsulatePixel(int x, int y) { Encapsulate({x, x + 1, y, y + 1}); }
  constexpr bool Overlaps(const PixelRect& other) const {
    return HasArea() && other.HasArea() && other.XMin < XMax && XMin < other.XMax && other.YMin < YMax &&
           YMin < other.YMax;
  }
  constexpr bool operator==(const PixelRect&) const = default;

 private:
  static constexpr void Widen(int& min, int& max, int otherMin, int otherMax) {
    const bool isEmpty = min == max;
    min = isEmpty ? otherMin : std::min(min, otherMin);
    max = isEmpty ? otherMax : std::max(max, otherMax);
  }
};

}  // namespace game
