/*
 * Boxes the eight transformed corners of a box.
 */
#include "devtools/bounds_drawing.h"

namespace game {

Bounds BoundsDrawing::TransformBounds(const Bounds& bounds, const Matrix4x4& matrix) {
  const Vector3 min = bounds.Min(), max = bounds.Max();
  Bounds result(matrix.MultiplyPoint3x4(min), Vector3::Zero);
  // The bits of i pick the corner: 5 takes max X, min Y, max Z. Corner 0 is already the start.
  for (int i = 1; i < 8; ++i) {
    result.Encapsulate(matrix.MultiplyPoint3x4({i & 4 ? max.X : min.X, i & 2 ? max.Y : min.Y, i & 1 ? max.Z : min.Z}));
  }
  return result;
}

}  // namespace game
