#pragma once

#include "platform/ui/layout_group.h"

namespace platform {

/// Places its children in a row or in a column.
///
/// Each child gets its minimum size. More space enlarges the children in proportion, up to their preferred sizes. The
/// rest is shared by the flexible sizes. Children whose size is not controlled keep their size.
class HorizontalOrVerticalLayoutGroup : public LayoutGroup {
  float spacing = 0;
  bool childControlWidth = true, childControlHeight = true;
  bool childForceExpandWidth = true, childForceExpandHeight = true;

 public:
  FIELDS(LayoutGroup, spacing, childControlWidth, childControlHeight, childForceExpandWidth, childForceExpandHeight)

  float Spacing() const { return spacing; }
  void SetSpacing(float value) { Set(spacing, value); }
  bool ChildControlWidth() const { return childControlWidth; }  // the group sets the width of its children
  void SetChildControlWidth(bool value) { Set(childControlWidth, value); }
  bool ChildControlHeight() const { return childControlHeight; }
  void SetChildControlHeight(bool value) { Set(childControlHeight, value); }
  bool ChildForceExpandWidth() const { return childForceExpandWidth; }  // children share the remaining space
  void SetChildForceExpandWidth(bool value) { Set(childForceExpandWidth, value); }
  bool ChildForceExpandHeight() const { return childForceExpandHeight; }
  void SetChildForceExpandHeight(bool value) { Set(childForceExpandHeight, value); }

 protected:
  void CalcAlongAxis(int axis, bool isVertical);
  void SetChildrenAlongAxis(int axis, bool isVertical);

 private:
  LayoutSizes SizesOf(const Ref<RectTransform>& child, int axis) const;
  std::vector<LayoutSizes> childSizes[2];  // sizes that were used for the totals
};

class HorizontalLayoutGroup : public HorizontalOrVerticalLayoutGroup {
 public:
  FIELDS(HorizontalOrVerticalLayoutGroup)
  void CalculateLayoutInputHorizontal() override;
  void CalculateLayoutInputVertical() override { CalcAlongAxis(1, false); }
  void SetLayoutHorizontal() override { SetChildrenAlongAxis(0, false); }
  void SetLayoutVertical() override { SetChildrenAlongAxis(1, false); }
};

class VerticalLayoutGroup : public HorizontalOrVerticalLayoutGroup {
 public:
  FIELDS(HorizontalOrVerticalLayoutGroup)
  void CalculateLayoutInputHorizontal() override;
  void CalculateLayoutInputVertical() override { CalcAlongAxis(1, true); }
  void SetLayoutHorizontal() override { SetChildrenAlongAxis(0, true); }
  void SetLayoutVertical() override { SetChildrenAlongAxis(1, true); }
};

}  // namespace platform
