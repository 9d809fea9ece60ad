/*
 * Drives three gauges: a countdown on the game clock, a number that moves along a curve, and a
 * display of taken levels. The first two redraw themselves in Update from stored times, while
 * SlotCounterView changes when a caller sets a count, value or span. Its methods share
 * CurrentColor and the fills, so ShowSpan and SetValue have to run before ShowParts, which reads
 * the fills they leave behind.
 */
#include "menus/savings/progress_counters.h"

#include "menus/players/entity_marker_view.h"
#include "menus/upgrades/upgrade_levels.h"
#include "platform/animation/animator.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/slider.h"
#include "platform/ui/text.h"
#include "services/loop/time_format.h"
#include "ui/building/ui_ext.h"
#include "ui/gauges/fill_bar.h"

namespace game {

void TimedProgressView::Start(GameTime endTime, float duration, bool showOther) {
  RunningPart->SetActive(!showOther);
  OtherPart->SetActive(showOther);
  Duration = duration;
  EndTime = endTime;
  UiExt::SetActive(*Fill, true);
}

std::string TimedProgressView::PercentText(float progress) {
  return FormatText("{0}{1}", TruncToInt32(progress * 100), PercentSuffix);
}

std::string TimedProgressView::RemainingText() const {
  std::string text = CaptionKey.Text();
  return TimeFormat::AppendDuration(text, GameTime::Difference(EndTime, GameTime::Now()));
}

// A rising fill jumps to the progress at once, but a falling one sinks gradually: from 0.8 towards
// 0.3, a frame of 0.02 s takes off 0.5 * 0.02 / 0.2 = 0.05.
void TimedProgressView::Update() {
  constexpr float sinkSeconds = 0.2f;
  const float progress = GameTime::Now().ProgressOver(EndTime - Duration, Duration);
  if (RunningPart->ActiveSelf()) RunningPart->GetComponent<Text>()->SetContent(PercentText(progress));
  const float shown = Fill->FillAmount();
  Fill->SetFillAmount(shown > progress ? shown - (shown - progress) * Time::DeltaTime() / sinkSeconds : progress);
  RemainingLabel->SetContent(RemainingText());
  RemainingMirror->SetContent(RemainingLabel->Content());
}

void CurveProgressCounter::Update() {
  if (std::exchange(StartRequested, false)) {
    StartTime = Time::Now();
    Started = Running = true;
  }
  // ShowCount refreshes Elapsed, so the end check comes after it: the frame that passes Duration
  // still writes its count.
  if (Running && Total > 0) {
    ShowCount();
    if (From >= Total) Fire(WasFullTrigger);
  }
  if (Elapsed >= Duration) Running = false;
  if (Total == 0) Text->SetContent("");
}

// With From 20, To 50 and a curve value of 0.5, gained is 15: the text shows 35 and the slider
// gets 3500.
void CurveProgressCounter::ShowCount() {
  Elapsed = Time::Now() - StartTime;
  const float gained = static_cast<float>(To - From) * Curve.Evaluate(Elapsed / Duration);
  const std::int64_t current = TruncToInt64(static_cast<float>(From) + gained);
  Slider->SetValue(std::trunc(gained * 100 + static_cast<float>(From * 100)));
  Text->SetContent(FormatText("{0} / {1}", current, Total));
  if (current >= Total) Fire(ReachedTrigger);
}

void CurveProgressCounter::Fire(std::string_view trigger) {
  if (Target) Target->GetComponent<Animator>()->SetTrigger(trigger);
}

static float ShareOfLevels(std::int64_t count) {
  return static_cast<float>(count) / static_cast<float>(*UpgradeLevels::Max);
}

// Scales the marker's current width by 100 / Max, so 50 levels would double it. A second call
// would scale the result again.
void SlotCounterView::Start() {
  MoreIndicator->SetActive(FeatureOn);
  const Ref<RectTransform> marker = Marker->GetRectTransform();
  marker->SetSizeDelta({marker->SizeDelta().X * 100 / static_cast<float>(*UpgradeLevels::Max), marker->SizeDelta().Y});
}

void SlotCounterView::SetIndicator(bool value) {
  MoreWanted = value;
  MoreIndicator->SetActive(IndicatorShown());
}

// Leaves the texts and fills alone until Refresh runs. The marker goes to the present end of the
// fill, not to that of the new count.
void SlotCounterView::SetCountAnimated(std::int64_t count) {
  GetComponent<Animator>()->SetTrigger(CountTrigger);
  Count = count;
  TakeHighlight();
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
  // SetIndicator stores the result in MoreWanted, so once the highest level is reached the
  // indicator stays off until SetIndicator(true) or Reset.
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

// With a = 2, b = 10 and c = 20, the texts show 8 and 10 and the fill is 0.8. The divisor c - b
// must not be 0.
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

void SlotCounterView::Reset() {
  MoreWanted = true;
  CountText->SetContent("");
  ValueText->SetContent("");
  Count = 0;
  // A full span keeps PartB hidden in ShowParts until ShowSpan lowers it.
  SpanFill->SetFill(1);
}

}  // namespace game
