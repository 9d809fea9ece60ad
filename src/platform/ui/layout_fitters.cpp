/*
 * Sizes an object either from its layout elements or from a fixed ratio of width to height. The
 * content fitter works within a layout update: its setters only request a rebuild, which later
 * calls the two layout methods, one for each axis. The ratio fitter resizes its object at once,
 * whenever a setting, the parent or the dimensions change.
 */
#include "platform/ui/layout_fitters.h"

#include "platform/core/mathf.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"

namespace platform {

void ContentSizeFitter::SetHorizontalFit(FitMode value) {
  if (std::exchange(horizontalFit, value) != value) SetDirty();
}
void ContentSizeFitter::SetVerticalFit(FitMode value) {
  if (std::exchange(verticalFit, value) != value) SetDirty();
}

void ContentSizeFitter::SetDirty() {
  // Fitting changes the dimensions, which leads back here, so without this check each layout
  // update would request another one.
  if (!LayoutRebuilder::IsRunning()) LayoutRebuilder::MarkLayoutForRebuild(GetRectTransform());
}

void ContentSizeFitter::SetLayoutHorizontal() { Fit(0, horizontalFit); }
void ContentSizeFitter::SetLayoutVertical() { Fit(1, verticalFit); }

void ContentSizeFitter::Fit(int axis, FitMode mode) {
  if (mode == FitMode::Unconstrained) return;
  Ref<RectTransform> rect = GetRectTransform();
  // The preferred size is never below the minimum here, because GetSizes raises it.
  LayoutSizes sizes = LayoutUtility::GetSizes(rect, axis);
  rect->SetSizeWithCurrentAnchors(static_cast<RectTransform::Axis>(axis),
                                  mode == FitMode::MinSize ? sizes.Min : sizes.Preferred);
}

void AspectRatioFitter::SetAspectMode(platform::AspectMode value) {
  if (std::exchange(aspectMode, value) != value) Fit();
}

void AspectRatioFitter::SetAspectRatio(float value) {
  // Clamping comes before the comparison, so setting 5000 when the ratio is already 1000 changes
  // nothing. The lower limit keeps Fit from dividing by zero.
  value = Mathf::Clamp(value, 0.001f, 1000);
  if (std::exchange(aspectRatio, value) != value) Fit();
}

void AspectRatioFitter::Fit() {
  if (!IsActive() || isFitting) return;
  isFitting = true;  // the changes below call this function again
  ScopeExit leave([this] { isFitting = false; });
  Ref<RectTransform> rect = GetRectTransform();
  switch (aspectMode) {
    case platform::AspectMode::None:
      break;
    case platform::AspectMode::WidthControlsHeight:
      rect->SetSizeWithCurrentAnchors(RectTransform::Axis::Vertical, rect->Rect().Width / aspectRatio);
      break;
    case platform::AspectMode::HeightControlsWidth:
      rect->SetSizeWithCurrentAnchors(RectTransform::Axis::Horizontal, rect->Rect().Height * aspectRatio);
      break;
    case platform::AspectMode::FitInParent:
    case platform::AspectMode::EnvelopeParent: {
      // Stretching over the parent first makes the rectangle as large as the parent, so its size
      // can be read as the available room.
      rect->SetAnchorMin(Vector2::Zero);
      rect->SetAnchorMax(Vector2::One);
      rect->SetAnchoredPosition(Vector2::Zero);
      rect->SetSizeDelta(Vector2::Zero);
      Vector2 room = rect->Rect().Size();
      // With a room of 200 by 100 and a ratio of 1, the comparison is true. FitInParent then keeps
      // the height and gives 100 by 100, while EnvelopeParent keeps the width and gives 200 by
      // 200.
      bool keepsWidth = (room.Y * aspectRatio < room.X) == (aspectMode == platform::AspectMode::EnvelopeParent);
      if (keepsWidth) {
        rect->SetSizeWithCurrentAnchors(RectTransform::Axis::Vertical, room.X / aspectRatio);
      } else {
        rect->SetSizeWithCurrentAnchors(RectTransform::Axis::Horizontal, room.Y * aspectRatio);
      }
      break;
    }
  }
}

}  // namespace platform
