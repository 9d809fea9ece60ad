#pragma once

#include "platform/core/vector.h"
#include "platform/ui/font.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_rebuilder.h"

namespace platform {

/// Sets sizes and positions in a layout.
struct ILayoutController {
  virtual ~ILayoutController() = default;
  virtual void SetLayoutHorizontal() = 0;
  virtual void SetLayoutVertical() = 0;
};
struct ILayoutGroup : ILayoutController {};           // controls the children
struct ILayoutSelfController : ILayoutController {};  // controls its own object

struct RectOffset {
  int Left = 0, Right = 0, Top = 0, Bottom = 0;
  RECORD(Left, Right, Top, Bottom)
  int Horizontal() const { return Left + Right; }
  int Vertical() const { return Top + Bottom; }
  bool operator==(const RectOffset&) const = default;
};

/// Base class for groups that place their children. `axis` is 0 for x and 1 for y; other values throw ArgumentError.
///
/// A subclass calculates its sizes in `CalculateLayoutInputHorizontal` and `CalculateLayoutInputVertical`. The first
/// one must call the base class, which collects the children. `SetLayoutInputForAxis` reports the sizes, and
/// `SetChildAlongAxis` places a child.
class LayoutGroup : public UIBehaviour, public ILayoutElement, public ILayoutGroup {
  RectOffset padding;
  TextAnchor childAlignment = TextAnchor::UpperLeft;

 public:
  FIELDS(UIBehaviour, padding, childAlignment)

  RectOffset Padding() const { return padding; }
  void SetPadding(const RectOffset& value) { Set(padding, value); }
  TextAnchor ChildAlignment() const { return childAlignment; }
  void SetChildAlignment(TextAnchor value) { Set(childAlignment, value); }

  /// Returns the children that take part in the layout.
  const std::vector<Ref<RectTransform>>& RectChildren() const { return rectChildren; }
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
  /// Returns where an aligned block of this size starts. The result includes the padding, but the size does not.
  float GetStartOffset(int axis, float requiredSpaceWithoutPadding) const;
  /// Returns 0 for left or top, 0.5 for the centre, and 1 for right or bottom.
  float GetAlignmentOnAxis(int axis) const;
  void SetChildAlongAxis(const Ref<RectTransform>& child, int axis, float position);  // keeps the size of the child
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
