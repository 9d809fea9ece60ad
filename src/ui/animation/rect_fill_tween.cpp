/*
 * Moves the offsets of rectangles from their first values to 0 along a curve, then disables
 * itself.
 */
#include "ui/animation/rect_fill_tween.h"

#include "platform/ui/rect_transform.h"

namespace game {

void RectFillTween::Restart() {
  ResetRects();
  Elapsed = 0;
}

void RectFillTween::Update() {
  Elapsed += Time::DeltaTime();
  Apply(Mathf::Clamp01(Curve.Evaluate(Elapsed < Duration ? Elapsed / Duration : 1)));
  if (Elapsed >= Duration) SetEnabled(false);
}

void RectFillTween::Apply(float share) {
  for (std::size_t i = 0; i < Targets.size(); ++i) {
    // The offsets are recorded before the first write, so later runs can start from them again. An
    // offset of 40 at a share of 0.25 becomes 30.
    if (i == offsets.size()) offsets.push_back({Targets[i]->OffsetMin(), Targets[i]->OffsetMax()});
    Targets[i]->SetOffsetMin(offsets[i].From * (1 - share));
    Targets[i]->SetOffsetMax(offsets[i].To * (1 - share));
  }
}

}  // namespace game
