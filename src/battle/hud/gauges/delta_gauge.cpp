/*
 * Keeps a final value and a pending difference, and draws the stretch between them until the
 * change is made final. SetValue goes through SetDelta, which calls ShowChange with the lower and
 * upper end as shares of the maximum. Refresh and EndChange lead to Commit, which adds the
 * difference to the value and calls ShowCommitted. A new maximum also ends in Refresh, so it makes
 * a pending change final.
 */
#include "battle/hud/gauges/delta_gauge.h"

namespace game {

const Color DeltaGauge::HealthyColor = Color32(168, 255, 47), DeltaGauge::LowColor = Color32(255, 59, 59);

Ref<Animator> DeltaGauge::ActiveAnimator() const {
  auto animator = GetComponent<Animator>();
  return animator && animator->IsActiveAndEnabled() ? animator : nullptr;
}

void DeltaGauge::UpdateText(int shown) const {
  ValueText->SetContent(FormatText(Culture::Current(), ValueFormat, shown, TruncToInt32(Max())));
}

// The difference is measured from the final value, so a later call replaces the pending one. From
// 100 of 100, SetValue(80) and then SetValue(70) leave a difference of -30, drawn from 0.7 to 1.
// Clamping cuts a gain of 30 at 90 of 100 to 10.
void DeltaGauge::SetDelta(float change) {
  delta = Clamp(Value() + change) - Value();
  float target = Value() + delta;
  ShowChange(Share(std::min(Value(), target)), Share(std::max(Value(), target)));
  // A gain changes the number immediately, a loss only when it is final.
  UpdateText(TruncToInt32(Value() + std::max(delta, 0.0f)));
}

void DeltaGauge::Commit() {
  value = Clamp(value + delta);
  delta = 0;
  ShowCommitted(Share(value));
  UpdateText(TruncToInt32(value));
}

void DeltaGauge::EndChange() {
  Commit();
  // A change during the animation has set the trigger again. Commit has already made that change
  // final, so the trigger must not start another animation.
  if (auto animator = ActiveAnimator()) animator->ResetTrigger(ChangeTrigger);
}

void FillDeltaGauge::ShowChange(float low, float high) {
  SetFillAmount(MainFill, low);
  SetFillAmount(DeltaFill, high);
  FractionGauge->SetValue(high);
  if (auto animator = ActiveAnimator()) {
    animator->SetFloat(FractionParameter, low);
    animator->SetInteger(DeltaParameter, TruncToInt32(Delta()));
    animator->SetTrigger(ChangeTrigger);
  }
  // The lower end decides the colour: a loss down to 20% shows the low colour at once, while a
  // gain from there keeps it until the commit.
  MainFill->SetColor(ColorFor(low));
}

void FillDeltaGauge::ShowCommitted(float fraction) {
  SetFillAmount(MainFill, fraction);
  FractionGauge->SetValue(fraction);
  MainFill->SetColor(ColorFor(fraction));
  if (auto animator = ActiveAnimator()) {
    animator->SetInteger(DeltaParameter, 0);
    animator->SetFloat(FractionParameter, fraction);
  }
}

void AnchorDeltaGauge::SetAnchorFill(const Ref<Graphic>& graphic, float fraction) {
  graphic->GetRectTransform()->SetAnchorMax({std::isfinite(fraction) ? fraction : 0, 1});
}

static void MoveAlong(const Ref<Graphic>& graphic, float x) {
  auto rect = graphic->GetRectTransform();
  rect->SetAnchoredPosition({x, rect->AnchoredPosition().Y});
}

void AnchorDeltaGauge::ShowChange(float low, float high) {
  if (auto animator = ActiveAnimator()) {
    animator->SetInteger(DeltaParameter, TruncToInt32(Delta()));
    animator->SetTrigger(ChangeTrigger);
  }
  SetAnchorFill(MainBar, low);
  MainBar->SetColor(ColorFor(low));
  // The delta bar's anchor gets only the size of the change, and an offset in pixels moves the bar
  // to the end of the main one. With a width of 200 and a change between 0.5 and 0.75, the anchor
  // is 0.25 and the offset 100.
  float span = high - low;
  SetAnchorFill(DeltaBar, span);
  float start = GetComponent<RectTransform>()->Rect().Width * low;
  MoveAlong(DeltaBar, start);
  MoveAlong(DeltaMarker, start);
  SetAnchorFill(DeltaMarker, span - low);
}

void AnchorDeltaGauge::ShowCommitted(float fraction) {
  SetAnchorFill(MainBar, fraction);
  MainBar->SetColor(ColorFor(fraction));
}

}  // namespace game
