/*
 * Arranges children in a grid of equal cells. The two input steps report the sizes that the grid
 * needs, and the two set steps then size and place the children. The column count comes from
 * ColumnsIn in the measuring and in the placing, so the reported height fits the placement as long
 * as the width stays the same. The width must be settled before the vertical steps, because they
 * read it to count the columns.
 */
#include "platform/ui/grid_layout_group.h"

#include <cmath>

#include "platform/ui/rect_transform.h"

namespace platform {
namespace {

// Rounds up: 7 children in rows of 3 give (7 + 2) / 3 = 3 rows. The divisor must be positive.
int DivideUp(int count, int by) { return (count + by - 1) / by; }

}  // namespace

int GridLayoutGroup::ColumnsIn(float width) const {
  int count = static_cast<int>(RectChildren().size());
  if (constraint == GridConstraint::FixedColumnCount) return constraintCount;
  if (constraint == GridConstraint::FixedRowCount) return std::max(1, DivideUp(count, constraintCount));
  float pitch = cellSize.X + spacing.X;
  // Written as a negation so that NaN also ends here; without a positive pitch there is nothing to
  // divide by.
  if (!(pitch > 0)) return std::max(1, count);
  constexpr float rounding = 0.001f;
  // The last column has no gap after it, so one spacing is added: a width of 320 with cells of
  // 100, gaps of 10 and no padding gives 330 / 110 = 3 columns.
  float fitting = (width - static_cast<float>(Padding().Horizontal()) + spacing.X + rounding) / pitch;
  return std::max(1, TruncToInt32(std::min(fitting, static_cast<float>(std::max(1, count)))));
}

void GridLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  int count = static_cast<int>(RectChildren().size());
  // A flexible grid can shrink to one column but wishes for a square: 10 children give 4 columns.
  int least = 1, wished = std::max(1, TruncToInt32(std::ceil(std::sqrt(static_cast<float>(count)))));
  if (constraint != GridConstraint::Flexible) least = wished = ColumnsIn(0);
  auto widthOf = [&](int columns) {
    return static_cast<float>(Padding().Horizontal()) + (cellSize.X + spacing.X) * static_cast<float>(columns) -
           spacing.X;
  };
  SetLayoutInputForAxis(widthOf(least), widthOf(wished), -1, 0);
}

void GridLayoutGroup::CalculateLayoutInputVertical() {
  int rows = DivideUp(static_cast<int>(RectChildren().size()), ColumnsIn(GetRectTransform()->Rect().Width));
  float height = static_cast<float>(Padding().Vertical()) + (cellSize.Y + spacing.Y) * static_cast<float>(rows) -
                 (rows > 0 ? spacing.Y : 0);
  SetLayoutInputForAxis(height, height, -1, 1);
}

void GridLayoutGroup::SetLayoutHorizontal() {  // only sets sizes, because positions need the final width
  for (auto& child : RectChildren()) {
    if (!child) continue;
    child->SetAnchorMin(Vector2::Up);
    child->SetAnchorMax(Vector2::Up);
    child->SetSizeDelta(cellSize);
  }
}

void GridLayoutGroup::SetLayoutVertical() {
  int count = static_cast<int>(RectChildren().size());
  int columns = ColumnsIn(GetRectTransform()->Rect().Width), rows = DivideUp(count, columns);
  auto lengthOf = [](int cells, float size, float gap) { return static_cast<float>(cells) * (size + gap) - gap; };
  // A last or only row with fewer children than columns must not widen the grid, or the alignment
  // would count empty cells.
  float left = GetStartOffset(0, lengthOf(std::min(columns, count), cellSize.X, spacing.X));
  float top = GetStartOffset(1, lengthOf(rows, cellSize.Y, spacing.Y));
  for (int i = 0; i < count; ++i) {
    auto& child = RectChildren()[static_cast<std::size_t>(i)];
    SetChildAlongAxis(child, 0, left + static_cast<float>(i % columns) * (cellSize.X + spacing.X), cellSize.X);
    SetChildAlongAxis(child, 1, top + static_cast<float>(i / columns) * (cellSize.Y + spacing.Y), cellSize.Y);
  }
}

}  // namespace platform
