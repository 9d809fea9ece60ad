/*
 * Calculates rectangles as anchors and offsets, and touches an object only in Add and Place. The
 * Cut methods return a strip and shrink the area itself, so the order of the cuts decides which
 * strip gets a corner. The other methods leave the area as it is.
 */
#include "ui/building/ui_area.h"

#include <cmath>

#include "ui/building/ui_tree.h"

namespace game {

UiArea UiArea::CutTop(float height, float gap) {
  UiArea strip = *this;
  // Both vertical anchors lie on the top edge, so the strip keeps its height when the parent is
  // resized. Cutting 64 with a gap of 8 from a new area gives a strip from -64 to 0 and leaves the
  // rest ending at -72.
  strip.anchorMin.Y = anchorMax.Y;
  strip.offsetMin.Y = offsetMax.Y - height;
  offsetMax.Y -= height + gap;
  return strip;
}

UiArea UiArea::CutBottom(float height, float gap) {
  UiArea strip = *this;
  strip.anchorMax.Y = anchorMin.Y;
  strip.offsetMax.Y = offsetMin.Y + height;
  offsetMin.Y += height + gap;
  return strip;
}

UiArea UiArea::CutLeft(float width, float gap) {
  UiArea strip = *this;
  strip.anchorMax.X = anchorMin.X;
  strip.offsetMax.X = offsetMin.X + width;
  offsetMin.X += width + gap;
  return strip;
}

UiArea UiArea::CutRight(float width, float gap) {
  UiArea strip = *this;
  strip.anchorMin.X = anchorMax.X;
  strip.offsetMin.X = offsetMax.X - width;
  offsetMax.X -= width + gap;
  return strip;
}

UiArea UiArea::Inset(float sides, float ends) const {
  UiArea inner = *this;
  inner.offsetMin += Vector2{sides, ends};
  inner.offsetMax -= Vector2{sides, ends};
  return inner;
}

std::pair<UiArea, UiArea> UiArea::SplitAt(float part, float gap) const {
  UiArea left = *this, right = *this;
  // Offsets are divided in the same ratio as anchors, so margins are shared too. Offsets of 10 and
  // -30 split at 0.5 meet at -10; with a gap of 8, the left part ends at -14 and the right one
  // starts at -6.
  left.anchorMax.X = right.anchorMin.X = std::lerp(anchorMin.X, anchorMax.X, part);
  const float middle = std::lerp(offsetMin.X, offsetMax.X, part);
  left.offsetMax.X = middle - gap / 2;
  right.offsetMin.X = middle + gap / 2;
  return {left, right};
}

UiArea UiArea::Middle(float width) const {
  // A negative gap pushes the left half past the middle: for a width of 200, its right edge lies
  // 100 beyond it. The left edge is then set 200 before that.
  UiArea column = Halves(-width).first;
  column.anchorMin.X = column.anchorMax.X;
  column.offsetMin.X = column.offsetMax.X - width;
  return column;
}

GameObject& UiArea::Add(GameObject& parent, std::string_view name) const {
  return *Ui::Child(parent, name, [this](GameObject& child) { Place(child); });
}

void UiArea::Place(GameObject& child) const {
  const Ref<RectTransform> rectangle = Ui::Fill(child);
  rectangle->SetAnchorMin(anchorMin);
  rectangle->SetAnchorMax(anchorMax);
  rectangle->SetOffsetMin(offsetMin);
  rectangle->SetOffsetMax(offsetMax);
}

}  // namespace game
