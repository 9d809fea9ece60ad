/*
 * Lays children out in lines that wrap at the object's width. Arrange computes the cells afresh
 * for the height and for both placing passes, so nothing is cached between them. The height
 * depends on the current width, so the width must be set before the vertical pass.
 */
#include "ui/layout/wrapping_row.h"

#include <algorithm>

#include "platform/ui/rect_transform.h"

namespace game {

std::vector<WrappingRow::Cell> WrappingRow::Arrange() const {
  std::vector<Cell> cells;
  const float room = GetComponent<RectTransform>()->Rect().Width;
  Vector2 place;
  float height = 0;
  for (const Ref<RectTransform>& child : RectChildren()) {
    if (!child) continue;
    const Vector2 size{LayoutUtility::GetPreferredWidth(child), LayoutUtility::GetPreferredHeight(child)};
    // With room 100, spacing 10 and widths 40, 40 and 30, the third child would end at 130 and
    // wraps. A child at X 0 stays, even if it is too wide.
    if (place.X > 0 && place.X + size.X > room) {
      place = {0, place.Y + height + Spacing};
      height = 0;
    }
    cells.push_back({child, place, size});
    place.X += size.X + Spacing;
    height = std::max(height, size.Y);
  }
  return cells;
}

void WrappingRow::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  // Starting one gap below zero leaves gaps between children alone: the same widths give 130.
  float widest = 0, all = -Spacing;
  for (const Ref<RectTransform>& child : RectChildren()) {
    const float width = LayoutUtility::GetPreferredWidth(child);
    widest = std::max(widest, width);
    all += width + Spacing;
  }
  SetLayoutInputForAxis(widest, std::max(all, widest), -1, 0);
}

void WrappingRow::CalculateLayoutInputVertical() {
  float height = 0;
  for (const Cell& cell : Arrange()) height = std::max(height, cell.Place.Y + cell.Size.Y);
  SetLayoutInputForAxis(height, height, -1, 1);
}

void WrappingRow::PlaceChildren(int axis) {
  for (const Cell& cell : Arrange()) {
    SetChildAlongAxis(cell.Child, axis, axis == 0 ? cell.Place.X : cell.Place.Y, axis == 0 ? cell.Size.X : cell.Size.Y);
  }
}

}  // namespace game
