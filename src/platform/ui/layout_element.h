#pragma once

#include "platform/ui/ui_behaviour.h"

namespace platform {

/// Tells a layout which size an object needs. A negative value says nothing about the size.
///
/// If an object has several elements, the highest priority wins, then the largest value. Disabled elements are ignored.
struct ILayoutElement {
  virtual ~ILayoutElement() = default;
  virtual void CalculateLayoutInputHorizontal() {}  // called before the widths are read, for children first
  virtual void CalculateLayoutInputVertical() {}    // called before the heights are read; the widths are final
  virtual float MinWidth() const { return -1; }
  virtual float PreferredWidth() const { return -1; }
  virtual float FlexibleWidth() const { return -1; }  // share of the remaining space
  virtual float MinHeight() const { return -1; }
  virtual float PreferredHeight() const { return -1; }
  virtual float FlexibleHeight() const { return -1; }
  virtual int LayoutPriority() const { return 0; }
};

/// Implemented by components that can exclude their object from the parent's layout.
struct ILayoutIgnorer {
  virtual ~ILayoutIgnorer() = default;
  virtual bool IgnoreLayout() const = 0;
};

/// Sets the layout sizes of its object to fixed values.
class LayoutElement : public UIBehaviour, public ILayoutElement, public ILayoutIgnorer {
  bool ignoreLayout = false;
  float minWidth = -1, minHeight = -1, preferredWidth = -1, preferredHeight = -1, flexibleWidth = -1,
        flexibleHeight = -1;
  int layoutPriority = 1;

 public:
  FIELDS(UIBehaviour, ignoreLayout, minWidth, minHeight, preferredWidth, preferredHeight, flexibleWidth, flexibleHeight,
         layoutPriority)

  bool IgnoreLayout() const override { return ignoreLayout; }
  void SetIgnoreLayout(bool value) { Set(ignoreLayout, value); }
  float MinWidth() const override { return minWidth; }
  void SetMinWidth(float value) { Set(minWidth, value); }
  float MinHeight() const override { return minHeight; }
  void SetMinHeight(float value) { Set(minHeight, value); }
  float PreferredWidth() const override { return preferredWidth; }
  void SetPreferredWidth(float value) { Set(preferredWidth, value); }
  float PreferredHeight() const override { return preferredHeight; }
  void SetPreferredHeight(float value) { Set(preferredHeight, value); }
  float FlexibleWidth() const override { return flexibleWidth; }
  void SetFlexibleWidth(float value) { Set(flexibleWidth, value); }
  float FlexibleHeight() const override { return flexibleHeight; }
  void SetFlexibleHeight(float value) { Set(flexibleHeight, value); }
  int LayoutPriority() const override { return layoutPriority; }
  void SetLayoutPriority(int value) { Set(layoutPriority, value); }

  void OnEnable() override { SetDirty(); }
  void OnDisable() override { SetDirty(); }
  void OnBeforeTransformParentChanged() override { SetDirty(); }
  void OnTransformParentChanged() override { SetDirty(); }
  void OnDidApplyAnimationProperties() override { SetDirty(); }

 private:
  void SetDirty();
  template <class T>
  void Set(T& field, T value) {
    if (field == value) return;
    field = value;
    SetDirty();
  }
};

}  // namespace platform
