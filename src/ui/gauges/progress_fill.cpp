/*
 * Places a mark at a share of the bar's width and, for curved bars, fits its height to the edges.
 */
#include "ui/gauges/progress_fill.h"

#include "platform/ui/rect_transform.h"
#include "ui/building/ui_ext.h"

namespace game {

void ProgressFill::SetProgress(float value) {
  Value = value;
  Fill->SetAnchoredPosition({GetComponent<RectTransform>()->Rect().Width * value, Fill->AnchoredPosition().Y});
  UiExt::SetActive(*Fill, value != 0 && value != 1);
}

void CurveProgressFill::SetProgress(float value) {
  ProgressFill::SetProgress(value);
  // Offsets point upwards, so a curve value of 6 needs -6 to lower the top edge.
  Fill->SetOffsetMax({Fill->OffsetMax().X, -TopCurve.Evaluate(value)});
  Fill->SetOffsetMin({Fill->OffsetMin().X, BottomCurve.Evaluate(value)});
}

}  // namespace game
