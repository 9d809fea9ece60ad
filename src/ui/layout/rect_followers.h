#pragma once

#include "framework/framework.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {
class RectTransform;
}

namespace game {

/// Copies the layout sizes of `Source` that the flags select. Requests no other sizes.
class LayoutMirror : public UIBehaviour, public ILayoutElement {
 public:
  bool CopyMinWidth = false, CopyPreferredWidth = false, CopyFlexibleWidth = false;
  bool CopyMinHeight = false, CopyPreferredHeight = false, CopyFlexibleHeight = false;
  Ref<RectTransform> Source;  // optional
  FIELDS(UIBehaviour, CopyMinWidth, CopyPreferredWidth, CopyFlexibleWidth, CopyMinHeight, CopyPreferredHeight,
         CopyFlexibleHeight, Source)

  void SetSource(const Ref<RectTransform>& rect);

  void CalculateLayoutInputHorizontal() override {
    widths = Copy(0, CopyMinWidth, CopyPreferredWidth, CopyFlexibleWidth);
  }
  void CalculateLayoutInputVertical() override {
    heights = Copy(1, CopyMinHeight, CopyPreferredHeight, CopyFlexibleHeight);
  }
  float MinWidth() const override { return widths.Min; }
  float PreferredWidth() const override { return widths.Preferred; }
  float FlexibleWidth() const override { return widths.Flexible; }
  float MinHeight() const override { return heights.Min; }
  float PreferredHeight() const override { return heights.Preferred; }
  float FlexibleHeight() const override { return heights.Flexible; }

 private:
  LayoutSizes Copy(int axis, bool min, bool preferred, bool flexible) const;

  LayoutSizes widths{-1, -1, -1}, heights{-1, -1, -1};
};

/// Keeps its object as high as the first child of a container.
class FitHeightToFirstChild : public Behaviour {
 public:
  Ref<Transform> Container;
  FIELDS(Behaviour, Container)

  void Fit();
  void Update() override { Fit(); }
};

/// Keeps its object in the place of another rectangle, with the same size.
class RectFollower : public UIBehaviour {
 public:
  Ref<RectTransform> Source;
  FIELDS(UIBehaviour, Source)
  void Follow();
  void LateUpdate() override { Follow(); }
};

}  // namespace game
