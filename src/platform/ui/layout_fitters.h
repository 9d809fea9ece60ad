/*
 * Declares two components that control the size of their own object. One takes the size from
 * layout elements and takes part in the passes of a layout rebuild. The other derives one side
 * from the other, or both from the parent, and reacts to events instead of the passes. Both start
 * in a mode that changes nothing.
 */
#pragma once

#include "platform/ui/layout_group.h"

namespace platform {

enum class FitMode { Unconstrained, MinSize, PreferredSize };

/// Resizes its object to the size that the object's layout elements need.
class ContentSizeFitter : public UIBehaviour, public ILayoutSelfController {
  FitMode horizontalFit = FitMode::Unconstrained, verticalFit = FitMode::Unconstrained;

 public:
  FIELDS(UIBehaviour, horizontalFit, verticalFit)

  FitMode HorizontalFit() const { return horizontalFit; }
  void SetHorizontalFit(FitMode value);
  FitMode VerticalFit() const { return verticalFit; }
  void SetVerticalFit(FitMode value);

  // The width is set before the heights are calculated, so a height that depends on the width uses
  // the fitted one.
  void SetLayoutHorizontal() override;
  void SetLayoutVertical() override;
  void OnEnable() override { SetDirty(); }
  void OnDisable() override { SetDirty(); }
  void OnRectTransformDimensionsChange() override { SetDirty(); }

 private:
  void Fit(int axis, FitMode mode);
  void SetDirty();
};

enum class AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent };

/// Keeps the ratio of width to height of its object.
class AspectRatioFitter : public UIBehaviour, public ILayoutSelfController {
  // The enum needs its namespace here because the getter of the same name hides it inside the
  // class.
  platform::AspectMode aspectMode = platform::AspectMode::None;
  float aspectRatio = 1;

 public:
  FIELDS(UIBehaviour, aspectMode, aspectRatio)

  platform::AspectMode AspectMode() const { return aspectMode; }
  void SetAspectMode(platform::AspectMode value);
  float AspectRatio() const { return aspectRatio; }
  void SetAspectRatio(float value);  // limited to 0.001..1000

  void SetLayoutHorizontal() override {}
  void SetLayoutVertical() override {}
  void OnEnable() override { Fit(); }
  void OnTransformParentChanged() override { Fit(); }
  void OnRectTransformDimensionsChange() override { Fit(); }

 private:
  void Fit();
  // Set while Fit runs, because its own size changes call OnRectTransformDimensionsChange, which
  // calls Fit again.
  bool isFitting = false;
};

}  // namespace platform
