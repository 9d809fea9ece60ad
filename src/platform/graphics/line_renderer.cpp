/*
 * Resizes and fills the positions of a line and computes the boxes around them in local or world
 * space.
 */
#include "platform/graphics/line_renderer.h"

#include <algorithm>

namespace platform {

void LineRenderer::SetPositionCount(int count) { positions.resize(static_cast<std::size_t>(std::max(count, 0))); }

void LineRenderer::SetPositions(const std::vector<Vector3>& values) {
  std::copy_n(values.begin(), std::min(values.size(), positions.size()), positions.begin());
}

// Without positions, the box has no size and lies at the transformed origin. Otherwise the larger
// width is added to each dimension, half on either side: widths 1 and 3 with multiplier 2 add 6,
// so 3 per side.
Bounds LineRenderer::BoundsOf(const Matrix4x4& matrix) const {
  if (positions.empty()) return {matrix.MultiplyPoint3x4({}), {}};
  platform::Bounds box(matrix.MultiplyPoint3x4(positions.front()), {});
  for (const Vector3& position : positions) box.Encapsulate(matrix.MultiplyPoint3x4(position));
  float width = std::max(StartWidth, EndWidth) * WidthMultiplier;
  box.SetSize(box.Size() + Vector3::One * width);
  return box;
}

Bounds LineRenderer::LocalBounds() const {
  return BoundsOf(UseWorldSpace ? WorldToLocalMatrix() : Matrix4x4::Identity);
}
Bounds LineRenderer::Bounds() const { return BoundsOf(UseWorldSpace ? Matrix4x4::Identity : LocalToWorldMatrix()); }

}  // namespace platform
