/*
 * Shows a count and a value as texts and as fill bars on one scale, where `UpgradeLevels::Max` is
 * a full bar. `SetCount` and `SetValue` update their displays at once and apply the color that
 * `TakeHighlight` picks. `SetCountAnimated` leaves the texts and the bar alone, so the new count
 * appears only with a later `Refresh`.
 */
#include "extras/menus/upgrades/slot_counter_view.h"

#include "menus/upgrades/upgrade_levels.h"
#include "platform/animation/animator.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"
#include "ui/gauges/fill_bar.h"

namespace game {

static float ShareOfLevels(std::int64_t count) {
  return Mathf::Clamp01(static_cast<float>(count) / static_cast<float>(*UpgradeLevels::Max));
}

void SlotCounterView::Start() {
  MoreIndicator->SetActive(FeatureOn);
  // The width from the layout fits a maximum of 100. With a maximum of 50 it doubles.
  const Ref<RectTransform> marker = Marker->GetRectTransform();
  marker->SetSizeDelta({marker->SizeDelta().X * 100 / static_cast<float>(*UpgradeLevels::Max), marker->SizeDelta().Y});
}

void SlotCounterView::SetIndicator(bool value) {
  MoreWanted = value;
  MoreIndicator->SetActive(IndicatorShown());
}

void SlotCounterView::SetCountAnimated(std::int64_t count) {
  GetComponent<Animator>()->SetTrigger(CountTrigger);
  Count = count;
  TakeHighlight();
  // The bar still has the fill of the last refresh, so the marker is placed at the end of the old
  // count.
  const Ref<RectTransform> marker = Marker->GetRectTransform();
  marker->SetAnchorMin({CountFill->Fill(), marker->AnchorMin().Y});
  marker->SetAnchorMax({CountFill->Fill(), marker->AnchorMax().Y});
}

void SlotCounterView::SetCount(std::int64_t count) {
  Count = count;
  TakeHighlight();
  Refresh();
  ApplyColor();
}

void SlotCounterView::Refresh() {
  CountText->SetContent(platform::ToText(Count));
  // This overwrites `MoreWanted`: once the maximum is reached, the indicator stays hidden until
  // `SetIndicator(true)` or `Reset`.
  SetIndicator(IndicatorShown() && Count < *UpgradeLevels::Max);
  NextText->SetContent(platform::ToText(Count + 1));
  CountFill->SetFill(ShareOfLevels(Count));
  NextText->SetColor(CurrentColor);
}

void SlotCounterView::SetValue(std::int64_t value) {
  ValueText->SetContent(platform::ToText(value));
  ValueFill->SetFill(ShareOfLevels(value));
  TakeHighlight();
  ApplyColor();
}

// With 30, 100 and 200, the texts show 70 and 100 and the bar is at 0.7.
void SlotCounterView::ShowSpan(int a, int b, int c) {
  UiExt::SetNumber(*SpanText, c - a - b);
  UiExt::SetNumber(*TotalText, c - b);
  SpanFill->SetFill(static_cast<float>(c - a - b) / static_cast<float>(c - b));
}

void SlotCounterView::ShowParts(bool on) {
  PartA->SetActive(on);
  PartB->SetActive(on && SpanFill->Fill() < 1 && ValueFill->Fill() < 1);
  PartC->SetActive(on);
}

void SlotCounterView::TakeHighlight() {
  if (FeatureOn && Count >= 0 && !ValueText->Content().empty()) CurrentColor = HighlightColor;
}

void SlotCounterView::ApplyColor() {
  NextText->SetColor(CurrentColor);
  Marker->SetColor(CurrentColor);
  ExtraGraphic->SetColor(CurrentColor);
}

// The empty value text keeps `TakeHighlight` from acting until the next `SetValue`. The full span
// bar keeps `PartB` hidden until `ShowSpan` lowers it.
void SlotCounterView::Reset() {
  MoreWanted = true;
  CountText->SetContent("");
  ValueText->SetContent("");
  Count = 0;
  SpanFill->SetFill(1);
}

}  // namespace game
