/*
 * Builds transform and projection matrices, gives checked access to cells, rows and columns, and
 * inverts. Translate, Rotate and Scale are cases of TRS, and both projections start from Scale and
 * then overwrite the cells that differ. Rows and columns are read and written through operator(),
 * which checks the indices.
 */
#include "platform/core/matrix.h"

#include "platform/core/errors.h"

namespace platform {

Matrix4x4 Matrix4x4::TRS(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
  // Each of the first three columns is where the matrix sends one axis. A point is therefore
  // scaled first, then rotated, then moved.
  return {rotation * Vector3::Right * scale.X, rotation * Vector3::Up * scale.Y, rotation * Vector3::Forward * scale.Z,
          Vector4(position, 1)};
}
Matrix4x4 Matrix4x4::Translate(const Vector3& offset) { return TRS(offset, Quaternion::Identity, Vector3::One); }
Matrix4x4 Matrix4x4::Rotate(const Quaternion& rotation) { return TRS(Vector3::Zero, rotation, Vector3::One); }
Matrix4x4 Matrix4x4::Scale(const Vector3& scale) { return TRS(Vector3::Zero, Quaternion::Identity, scale); }

Matrix4x4 Matrix4x4::Ortho(float left, float right, float bottom, float top, float near, float far) {
  // Maps the box to -1 to 1 on each axis. With left 0 and right 10, x is multiplied by 0.2 and
  // shifted by -1. The view looks along negative z: z = -near gives -1, and z = -far gives 1.
  Matrix4x4 m = Scale({2 / (right - left), 2 / (top - bottom), -2 / (far - near)});
  m.SetColumn(3, {-(right + left) / (right - left), -(top + bottom) / (top - bottom), -(far + near) / (far - near), 1});
  return m;
}

Matrix4x4 Matrix4x4::Perspective(float verticalDegrees, float aspect, float near, float far) {
  float zoom = 1 / std::tan(verticalDegrees / 2 * Mathf::Deg2Rad);
  Matrix4x4 m = Scale({zoom / aspect, zoom, -(far + near) / (far - near)});
  m.M23 = -2 * far * near / (far - near);
  // Makes w equal to -z, so that the later division by w shrinks distant things. M33 is 1 after
  // Scale and has to be cleared for this. At z = -near the depth is -near / near = -1.
  m.M32 = -1;
  m.M33 = 0;
  return m;
}

float& Matrix4x4::operator()(int row, int column) {
  // A table of member pointers, since the cells are separate fields and not an array.
  static constexpr float Matrix4x4::* Cells[4][4] = {
      {&Matrix4x4::M00, &Matrix4x4::M01, &Matrix4x4::M02, &Matrix4x4::M03},
      {&Matrix4x4::M10, &Matrix4x4::M11, &Matrix4x4::M12, &Matrix4x4::M13},
      {&Matrix4x4::M20, &Matrix4x4::M21, &Matrix4x4::M22, &Matrix4x4::M23},
      {&Matrix4x4::M30, &Matrix4x4::M31, &Matrix4x4::M32, &Matrix4x4::M33}};
  return this->*At(At(Cells, row), column);
}

Vector4 Matrix4x4::GetColumn(int column) const {
  auto& m = *this;
  return {m(0, column), m(1, column), m(2, column), m(3, column)};
}
Vector4 Matrix4x4::GetRow(int row) const {
  auto& m = *this;
  return {m(row, 0), m(row, 1), m(row, 2), m(row, 3)};
}
void Matrix4x4::SetColumn(int column, const Vector4& value) {
  auto& m = *this;
  m(0, column) = value.X, m(1, column) = value.Y, m(2, column) = value.Z, m(3, column) = value.W;
}
void Matrix4x4::SetRow(int row, const Vector4& value) {
  auto& m = *this;
  m(row, 0) = value.X, m(row, 1) = value.Y, m(row, 2) = value.Z, m(row, 3) = value.W;
}

Matrix4x4 Matrix4x4::Inverse() const {
  // 2 x 2 determinants of the upper (u) and lower (l) two rows. They are double, so that only a singular matrix gives
  // 0.
  auto det = [](double a, double b, double c, double d) { return a * d - b * c; };
  // The numbers 0 to 5 stand for the column pairs 01, 02, 03, 12, 13 and 23. Pairs that complete
  // each other add up to 5, which is why u0 meets l5 below.
  double u0 = det(M00, M01, M10, M11), u1 = det(M00, M02, M10, M12), u2 = det(M00, M03, M10, M13);
  double u3 = det(M01, M02, M11, M12), u4 = det(M01, M03, M11, M13), u5 = det(M02, M03, M12, M13);
  double l0 = det(M20, M21, M30, M31), l1 = det(M20, M22, M30, M32), l2 = det(M20, M23, M30, M33);
  double l3 = det(M21, M22, M31, M32), l4 = det(M21, M23, M31, M33), l5 = det(M22, M23, M32, M33);
  double determinant = u0 * l5 - u1 * l4 + u2 * l3 + u3 * l2 - u4 * l1 + u5 * l0;

  double volume = 1;  // volume of the box that has the columns as edges
  for (int i = 0; i < 4; ++i) {
    Vector4 c = GetColumn(i);
    volume *= std::sqrt(double(c.X) * c.X + double(c.Y) * c.Y + double(c.Z) * c.Z + double(c.W) * c.W);
  }
  // The determinant is never larger than this volume, so their ratio measures how flat the box is,
  // whatever its size: a uniform scale of 0.001 in all four columns still has the ratio 1. The
  // negated comparison also catches NaN.
  if (!(std::fabs(determinant) > 1e-14 * volume)) return Zero;

  auto cell = [&](double a, double x, double b, double y, double c, double z) {
    return static_cast<float>((a * x - b * y + c * z) / determinant);
  };
  // Each inner brace is a column of the result. The first two combine cells of the upper rows with
  // lower determinants, the last two the reverse.
  return {{cell(M11, l5, M12, l4, M13, l3), -cell(M10, l5, M12, l2, M13, l1), cell(M10, l4, M11, l2, M13, l0),
           -cell(M10, l3, M11, l1, M12, l0)},
          {-cell(M01, l5, M02, l4, M03, l3), cell(M00, l5, M02, l2, M03, l1), -cell(M00, l4, M01, l2, M03, l0),
           cell(M00, l3, M01, l1, M02, l0)},
          {cell(M31, u5, M32, u4, M33, u3), -cell(M30, u5, M32, u2, M33, u1), cell(M30, u4, M31, u2, M33, u0),
           -cell(M30, u3, M31, u1, M32, u0)},
          {-cell(M21, u5, M22, u4, M23, u3), cell(M20, u5, M22, u2, M23, u1), -cell(M20, u4, M21, u2, M23, u0),
           cell(M20, u3, M21, u1, M22, u0)}};
}

}  // namespace platform
