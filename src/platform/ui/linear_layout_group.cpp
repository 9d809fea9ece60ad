#include "platform/ui/linear_layout_group.h"

#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"

namespace platform {

void HorizontalLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  CalcAlongAxis(0, false);
}

void VerticalLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  CalcAlongAxis(0, true);
}

HorizontalOrVerticalLayoutGroup::ChildSizes HorizontalOrVerticalLayoutGroup::SizesOf(const Ref<RectTransform>& child,
                                                                                     int axis) const {
  bool isControlled = axis == 0 ? childControlWidth : childControlHeight;
  bool expands = axis == 0 ? childForceExpandWidth : childForceExpandHeight;
  ChildSizes sizes;
  if (isControlled) {
    sizes.Min = LayoutUtility::GetMinSize(child, axis);
    sizes.Preferred = LayoutUtility::GetPreferredSize(child, axis);
    sizes.Flexible = LayoutUtility::GetFlexibleSize(child, axis);
  } else {
    Vector2 size = child->SizeDelta();
    sizes.Min = sizes.Preferred = axis == 0 ? size.X : size.Y;
    sizes.Flexible = 0;
  }
  if (expands) sizes.Flexible = std::max(sizes.Flexible, 1.0f);
  return sizes;
}

void HorizontalOrVerticalLayoutGroup::CalcAlongAxis(int axis, bool isVertical) {
  float padding = static_cast<float>(axis == 0 ? Padding().Horizontal() : Padding().Vertical());
  float min = padding, preferred = padding, flexible = 0;
  bool isMainAxis = isVertical == (axis == 1);
  for (auto& child : RectChildren()) {
    if (!child) continue;
    ChildSizes sizes = SizesOf(child, axis);
    if (isMainAxis) {
      min += sizes.Min + spacing;
      preferred += sizes.Preferred + spacing;
      flexible += sizes.Flexible;
    } else {
      min = std::max(min, sizes.Min + padding);
      preferred = std::max(preferred, sizes.Preferred + padding);
      flexible = std::max(flexible, sizes.Flexible);
    }
  }
  if (isMainAxis && !RectChildren().empty()) {
    min -= spacing;
    preferred -= spacing;
  }
  SetLayoutInputForAxis(min, std::max(min, preferred), flexible, axis);
}

void HorizontalOrVerticalLayoutGroup::SetChildrenAlongAxis(int axis, bool isVertical) {
  Rect rect = GetRectTransform()->Rect();
  float size = axis == 0 ? rect.Width : rect.Height;
  float padding = static_cast<float>(axis == 0 ? Padding().Horizontal() : Padding().Vertical());
  bool isControlled = axis == 0 ? childControlWidth : childControlHeight;
  float alignment = GetAlignmentOnAxis(axis);

  if (isVertical != (axis == 1)) {  // across: each child has all the room
    float inner = size - padding;
    for (auto& child : RectChildren()) {
      if (!child) continue;
      ChildSizes sizes = SizesOf(child, axis);
      float space = Mathf::Clamp(inner, sizes.Min, sizes.Flexible > 0 ? size : sizes.Preferred);
      float start = GetStartOffset(axis, space);
      if (isControlled) {
        SetChildAlongAxis(child, axis, start, space);
      } else {
        SetChildAlongAxis(child, axis, start + (space - sizes.Preferred) * alignment);
      }
    }
    return;
  }

  float position = static_cast<float>(axis == 0 ? Padding().Left : Padding().Top);
  float min = GetTotalMinSize(axis), preferred = GetTotalPreferredSize(axis), flexible = GetTotalFlexibleSize(axis);
  float surplus = size - preferred, perFlexible = 0;
  if (surplus > 0) {
    if (flexible == 0) position = GetStartOffset(axis, preferred - padding);
    if (flexible > 0) perFlexible = surplus / flexible;
  }
  float filled = min != preferred ? Mathf::Clamp01((size - min) / (preferred - min)) : 0;
  for (auto& child : RectChildren()) {
    if (!child) continue;
    ChildSizes sizes = SizesOf(child, axis);
    float space = Mathf::Lerp(sizes.Min, sizes.Preferred, filled) + sizes.Flexible * perFlexible;
    if (isControlled) {
      SetChildAlongAxis(child, axis, position, space);
    } else {
      SetChildAlongAxis(child, axis, position + (space - sizes.Preferred) * alignment);
    }
    position += space + spacing;
  }
}

}  // namespace platform
