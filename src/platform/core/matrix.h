/*
 * Holds a 4 x 4 matrix of floats and the products that apply it to vectors, points and other
 * matrices. Cells are stored, passed to the constructor and multiplied column by column. The short
 * products are constexpr and stand here, while building, indexing and inverting are done in the
 * source file. In a * b, the matrix b acts on a vector first.
 */
#pragma once

#include "platform/core/quaternion.h"

namespace platform {

/// Rows and columns count from 0. Points are column vectors, on the right of the matrix. The default is all zeros.
struct Matrix4x4 {
  // Each line is one column, so M10 follows M00 in memory. The constructor below takes its
  // arguments in the same order.
  float M00 = 0, M10 = 0, M20 = 0, M30 = 0;
  float M01 = 0, M11 = 0, M21 = 0, M31 = 0;
  float M02 = 0, M12 = 0, M22 = 0, M32 = 0;
  float M03 = 0, M13 = 0, M23 = 0, M33 = 0;
  RECORD(M00, M10, M20, M30, M01, M11, M21, M31, M02, M12, M22, M32, M03, M13, M23, M33)

  constexpr Matrix4x4() = default;
  constexpr Matrix4x4(const Vector4& c0, const Vector4& c1, const Vector4& c2, const Vector4& c3)
      : M00(c0.X),
        M10(c0.Y),
        M20(c0.Z),
        M30(c0.W),
        M01(c1.X),
        M11(c1.Y),
        M21(c1.Z),
        M31(c1.W),
        M02(c2.X),
        M12(c2.Y),
        M22(c2.Z),
        M32(c2.W),
        M03(c3.X),
        M13(c3.Y),
        M23(c3.Z),
        M33(c3.W) {}

  // Only declared here, because the class is still incomplete at this point. The values follow
  // below the class.
  static const Matrix4x4 Identity, Zero;

  static Matrix4x4 TRS(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
  static Matrix4x4 Translate(const Vector3& offset);
  static Matrix4x4 Rotate(const Quaternion& rotation);
  static Matrix4x4 Scale(const Vector3& scale);
  static Matrix4x4 Ortho(float left, float right, float bottom, float top, float near, float far);
  static Matrix4x4 Perspective(float verticalDegrees, float aspect, float near, float far);  // depth from -1 to 1

  float& operator()(int row, int column);  // throws IndexError
  // Casting const away is harmless here: the other operator only looks up the cell, and the value
  // is returned as a copy.
  float operator()(int row, int column) const { return const_cast<Matrix4x4&>(*this)(row, column); }
  Vector4 GetColumn(int column) const;
  Vector4 GetRow(int row) const;
  void SetColumn(int column, const Vector4& value);
  void SetRow(int row, const Vector4& value);

  Matrix4x4 Inverse() const;  // all zeros if there is no inverse
  constexpr Matrix4x4 Transpose() const {
    // The constructor expects columns, so handing it the rows swaps the two.
    return {{M00, M01, M02, M03}, {M10, M11, M12, M13}, {M20, M21, M22, M23}, {M30, M31, M32, M33}};
  }

  // For directions: leaves out the last column, so a translation has no effect.
  constexpr Vector3 MultiplyVector(const Vector3& v) const {
    return {M00 * v.X + M01 * v.Y + M02 * v.Z, M10 * v.X + M11 * v.Y + M12 * v.Z, M20 * v.X + M21 * v.Y + M22 * v.Z};
  }
  // Includes the translation but ignores the bottom row. The result equals MultiplyPoint when that
  // row is 0, 0, 0, 1, and saves the division.
  constexpr Vector3 MultiplyPoint3x4(const Vector3& p) const {
    return {M00 * p.X + M01 * p.Y + M02 * p.Z + M03, M10 * p.X + M11 * p.Y + M12 * p.Z + M13,
            M20 * p.X + M21 * p.Y + M22 * p.Z + M23};
  }
  // Needed for projections, whose bottom row makes w differ from 1.
  constexpr Vector3 MultiplyPoint(const Vector3& p) const {  // divides by w
    return MultiplyPoint3x4(p) / (M30 * p.X + M31 * p.Y + M32 * p.Z + M33);
  }
  friend constexpr Vector4 operator*(const Matrix4x4& m, const Vector4& v) {
    return {
        m.M00 * v.X + m.M01 * v.Y + m.M02 * v.Z + m.M03 * v.W, m.M10 * v.X + m.M11 * v.Y + m.M12 * v.Z + m.M13 * v.W,
        m.M20 * v.X + m.M21 * v.Y + m.M22 * v.Z + m.M23 * v.W, m.M30 * v.X + m.M31 * v.Y + m.M32 * v.Z + m.M33 * v.W};
  }
  friend constexpr Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b) {
    // Each column of the product is a applied to the same column of b.
    return {a * Vector4(b.M00, b.M10, b.M20, b.M30), a * Vector4(b.M01, b.M11, b.M21, b.M31),
            a * Vector4(b.M02, b.M12, b.M22, b.M32), a * Vector4(b.M03, b.M13, b.M23, b.M33)};
  }
  friend constexpr bool operator==(const Matrix4x4& a, const Matrix4x4& b) {
    // Compares by the equality of Vector4, so the matrices are as strict or as tolerant as that
    // operator.
    return Vector4(a.M00, a.M10, a.M20, a.M30) == Vector4(b.M00, b.M10, b.M20, b.M30) &&
           Vector4(a.M01, a.M11, a.M21, a.M31) == Vector4(b.M01, b.M11, b.M21, b.M31) &&
           Vector4(a.M02, a.M12, a.M22, a.M32) == Vector4(b.M02, b.M12, b.M22, b.M32) &&
           Vector4(a.M03, a.M13, a.M23, a.M33) == Vector4(b.M03, b.M13, b.M23, b.M33);
  }
};

inline constexpr Matrix4x4 Matrix4x4::Identity{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}},
    Matrix4x4::Zero{};

template <>
struct KindFor<Matrix4x4> : ValueKind<Matrix4x4> {};

}  // namespace platform
