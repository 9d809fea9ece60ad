/*
 * Calculates and applies the layout of a row or a column with one shared algorithm. For each axis,
 * CalcAlongAxis stores the sizes of the children and reports their totals, and
 * SetChildrenAlongAxis later divides the real size of the group by the same numbers. It must
 * therefore run after the calculation for its axis. The two concrete groups differ only in the
 * direction they pass on.
 */
#include "platform/ui/linear_layout_group.h"

#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"

namespace platform {

void HorizontalLayoutGroup::CalculateLayoutInputHorizontal() {
  // The base class fills the child list that the next call reads.
  LayoutGroup::CalculateLayoutInputHorizontal();
  CalcAlongAxis(0, false);
}

void VerticalLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  CalcAlongAxis(0, true);
}

// A controlled child is asked for its layout sizes. Any other child reports its current size as
// both minimum and preferred, so it is not squeezed in the totals.
LayoutSizes HorizontalOrVerticalLayoutGroup::SizesOf(const Ref<RectTransform>& child, int axis) const {
  LayoutSizes sizes;
  if (axis == 0 ? childControlWidth : childControlHeight) {
    sizes = LayoutUtility::GetSizes(child, axis);
  } else if (child) {
    Vector2 size = child->SizeDelta();
    sizes.Min = sizes.Preferred = axis == 0 ? size.X : size.Y;
  }
  // Forced expansion gives a flexible size of at least 1, while a child with 3 keeps its 3 and so
  // gets three times the share.
  if (axis == 0 ? childForceExpandWidth : childForceExpandHeight) sizes.Flexible = std::max(sizes.Flexible, 1.0f);
  return sizes;
}

void HorizontalOrVerticalLayoutGroup::CalcAlongAxis(int axis, bool isVertical) {
  float padding = static_cast<float>(axis == 0 ? Padding().Horizontal() : Padding().Vertical());
  LayoutSizes total{padding, padding, 0};
  // True for the x axis of a row and for the y axis of a column.
  bool isMainAxis = isVertical == (axis == 1);
  childSizes[axis].clear();
  childSizes[axis].reserve(RectChildren().size());
  for (auto& child : RectChildren()) {
    LayoutSizes sizes = childSizes[axis].emplace_back(SizesOf(child, axis));
    if (isMainAxis) {
      total.Min += sizes.Min + spacing;
      total.Preferred += sizes.Preferred + spacing;
      total.Flexible += sizes.Flexible;
    } else {
      total.Min = std::max(total.Min, sizes.Min + padding);
      total.Preferred = std::max(total.Preferred, sizes.Preferred + padding);
      total.Flexible = std::max(total.Flexible, sizes.Flexible);
    }
  }
  if (isMainAxis && !RectChildren().empty()) {
    // Each child added one spacing, but there is one gap fewer than children. With a padding of
    // 20, a spacing of 5 and minimums of 30 and 50, the sum is 20 + 35 + 55 = 110, less 5 is 105.
    total.Min -= spacing;
    total.Preferred -= spacing;
  }
  SetLayoutInputForAxis(total.Min, std::max(total.Min, total.Preferred), total.Flexible, axis);
}

void HorizontalOrVerticalLayoutGroup::SetChildrenAlongAxis(int axis, bool isVertical) {
  Rect rect = GetRectTransform()->Rect();
  float size = axis == 0 ? rect.Width : rect.Height;
  float padding = static_cast<float>(axis == 0 ? Padding().Horizontal() : Padding().Vertical());
  bool isMainAxis = isVertical == (axis == 1);

  // Along the main axis, the children share the space. Across the main axis, each child can use the whole space.
  LayoutSizes total{GetTotalMinSize(axis), GetTotalPreferredSize(axis), GetTotalFlexibleSize(axis)};
  float surplus = std::max(0.0f, size - total.Preferred);
  float perFlexible = total.Flexible > 0 ? surplus / total.Flexible : 0;
  // With a total minimum of 100, a total preferred size of 200 and a real size of 150, this is
  // 0.5, so a child with 40 and 80 gets 60. At a size of 260 it is 1, and the surplus of 60 goes
  // to the flexible sizes. The test avoids a division by zero when both totals are equal.
  float filled = total.Min != total.Preferred ? Mathf::Clamp01((size - total.Min) / (total.Preferred - total.Min)) : 0;
  // If nothing can absorb the surplus, the whole block is aligned. The padding is taken off
  // because GetStartOffset adds it itself.
  float next = surplus > 0 && total.Flexible == 0 ? GetStartOffset(axis, total.Preferred - padding)
                                                  : static_cast<float>(axis == 0 ? Padding().Left : Padding().Top);

  // A behaviour that gets a new size may update this group again, with other children.
  for (std::size_t i = 0; i < std::min(RectChildren().size(), childSizes[axis].size()); ++i) {
    // Both are local copies, because a nested update can clear the two lists while this child is
    // being placed.
    Ref<RectTransform> child = RectChildren()[i];
    LayoutSizes sizes = childSizes[axis][i];
    float start = next, room;
    if (isMainAxis) {
      room = Mathf::Lerp(sizes.Min, sizes.Preferred, filled) + sizes.Flexible * perFlexible;
      next += room + spacing;
    } else {
      // With a size of 100, a padding of 20, a minimum of 10 and a preferred size of 50, the child
      // gets 50, or 80 if it is flexible.
      room = Mathf::Clamp(size - padding, sizes.Min, sizes.Flexible > 0 ? size : sizes.Preferred);
      start = GetStartOffset(axis, room);
    }
    if (axis == 0 ? childControlWidth : childControlHeight) {
      SetChildAlongAxis(child, axis, start, room);
    } else {  // the child keeps its size and is aligned in its space
      // The preferred size is the child's own size here. A centred child of 50 in a space of 80
      // moves by 15.
      SetChildAlongAxis(child, axis, start + (room - sizes.Preferred) * GetAlignmentOnAxis(axis));
    }
  }
}

}  // namespace platform
