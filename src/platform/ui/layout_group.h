#pragma once

#include "platform/core/vector.h"
#include "platform/ui/font.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_rebuilder.h"

namespace platform {

/// Sets rectangles in a layout.
struct ILayoutController {
  virtual ~ILayoutController() = default;
  virtual void SetLayoutHorizontal() = 0;
  virtual void SetLayoutVertical() = 0;
};
struct ILayoutGroup : ILayoutController {};           // those of the children
struct ILayoutSelfController : ILayoutController {};  // that of its own object

struct RectOffset {
  int Left = 0, Right = 0, Top = 0, Bottom = 0;
  RECORD(Left, Right, Top, Bottom)
  int Horizontal() const { return Left + Right; }
  int Vertical() const { return Top + Bottom; }
  bool operator==(const RectOffset&) const = default;
};

/// Base of the groups that place their children. An axis is 0 for x and 1 for y; others throw ArgumentError.
///
/// A subclass computes its sizes in `CalculateLayoutInputHorizontal`, after the base has collected the children, and in
/// `CalculateLayoutInputVertical`, and reports them with `SetLayoutInputForAxis`; it places children with
/// `SetChildAlongAxis`.
class LayoutGroup : public UIBehaviour, public ILayoutElement, public ILayoutGroup {
  RectOffset padding;
  TextAnchor childAlignment = TextAnchor::UpperLeft;

 public:
  FIELDS(UIBehaviour, padding, childAlignment)

  RectOffset Padding() const { return padding; }
  void SetPadding(const RectOffset& value) { Set(padding, value); }
  TextAnchor ChildAlignment() const { return childAlignment; }
  void SetChildAlignment(TextAnchor value) { Set(childAlignment, value); }

  const std::vector<Ref<RectTransform>>& RectChildren() const { return rectChildren; }  // that take part
  float GetTotalMinSize(int axis) const { return Total(axis).Min; }
  float GetTotalPreferredSize(int axis) const { return Total(axis).Preferred; }
  float GetTotalFlexibleSize(int axis) const { return Total(axis).Flexible; }

  void CalculateLayoutInputHorizontal() override;  // collects the children
  void CalculateLayoutInputVertical() override = 0;
  float MinWidth() const override { return GetTotalMinSize(0); }
  float PreferredWidth() const override { return GetTotalPreferredSize(0); }
  float FlexibleWidth() const override { return GetTotalFlexibleSize(0); }
  float MinHeight() const override { return GetTotalMinSize(1); }
  float PreferredHeight() const override { return GetTotalPreferredSize(1); }
  float FlexibleHeight() const override { return GetTotalFlexibleSize(1); }

  void OnEnable() override { SetDirty(); }
  void OnDisable() override;
  void OnDidApplyAnimationProperties() override { SetDirty(); }
  void OnRectTransformDimensionsChange() override;

 protected:
  void SetLayoutInputForAxis(float totalMin, float totalPreferred, float totalFlexible, int axis);
  /// Where a block of this size starts so that it is aligned; the padding is part of the result, not of the size.
  float GetStartOffset(int axis, float requiredSpaceWithoutPadding) const;
  float GetAlignmentOnAxis(int axis) const;                                           // 0 left or top, 0.5, 1
  void SetChildAlongAxis(const Ref<RectTransform>& child, int axis, float position);  // keeps its size
  void SetChildAlongAxis(const Ref<RectTransform>& child, int axis, float position, float size);
  void SetDirty();
  template <class T>
  void Set(T& field, const T& value) {
    if (field == value) return;
    field = value;
    SetDirty();
  }

 private:
  const LayoutSizes& Total(int axis) const;
  LayoutSizes totals[2];
  std::vector<Ref<RectTransform>> rectChildren;
};

}  // namespace platform
