/*
 * Copies sizes or placement from other rectangles. LayoutMirror caches what the layout system
 * reads later, while the other two behaviours update their object every frame.
 */
#include "ui/layout/rect_followers.h"

#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"
#include "ui/building/widget_tree.h"

namespace game {

LayoutSizes LayoutMirror::Copy(int axis, bool min, bool preferred, bool flexible) const {
  // Negative sizes mean no request to the layout.
  if (!Source) return {-1, -1, -1};
  LayoutSizes sizes = LayoutUtility::GetSizes(Source, axis);
  return {min ? sizes.Min : -1, preferred ? sizes.Preferred : -1, flexible ? sizes.Flexible : -1};
}

void LayoutMirror::SetSource(const Ref<RectTransform>& rect) {
  Source = rect;
  CalculateLayoutInputHorizontal();
  CalculateLayoutInputVertical();
  LayoutRebuilder::MarkLayoutForRebuild(GetRectTransform());
}

void FitHeightToFirstChild::Fit() {
  // Without children the last height stays.
  if (Container->ChildCount() == 0) return;
  WidgetTree::SetHeight(WidgetTree::RectOf(GetGameObject()), WidgetTree::RectOf(Container->GetChild(0))->Rect().Height);
}

void RectFollower::Follow() {
  auto rectangle = GetRectTransform();
  // A position is where the pivot lies, so the pivots must agree for both rectangles to cover the
  // same place. Equal size deltas give equal sizes only if the anchors span the same distance.
  rectangle->SetPivot(Source->Pivot());
  rectangle->SetSizeDelta(Source->SizeDelta());
  rectangle->SetPose(Source->Position(), Source->Rotation());
}

}  // namespace game
