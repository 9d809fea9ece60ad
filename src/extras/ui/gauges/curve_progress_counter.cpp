/*
 * Setting StartRequested makes the next Update note the time and begin counting. ShowCount then
 * follows the curve until Duration has passed.
 */
#include "extras/ui/gauges/curve_progress_counter.h"

#include "platform/animation/animator.h"
#include "platform/ui/slider.h"
#include "platform/ui/text.h"

namespace game {

void CurveProgressCounter::Update() {
  if (std::exchange(StartRequested, false)) {
    StartTime = Time::Now();
    Started = Running = true;
  }
  if (Running && Total > 0) {
    ShowCount();
    if (From >= Total) Fire(WasFullTrigger);
  }
  // Tested after ShowCount, so the frame that passes Duration still updates the display.
  if (Elapsed >= Duration) Running = false;
  if (Total == 0) Text->SetContent("");
}

void CurveProgressCounter::ShowCount() {
  Elapsed = Time::Now() - StartTime;
  const float gained = static_cast<float>(To - From) * Curve.Evaluate(Elapsed / Duration);
  const std::int64_t current = TruncToInt64(static_cast<float>(From) + gained);
  // The slider moves between whole numbers: with From 2 and 0.5 gained, it gets 250 while the text
  // shows 2.
  Slider->SetValue(std::trunc(gained * 100 + static_cast<float>(From * 100)));
  Text->SetContent(FormatText("{0} / {1}", current, Total));
  if (current >= Total) Fire(ReachedTrigger);
}

void CurveProgressCounter::Fire(std::string_view trigger) {
  if (Target) Target->GetComponent<Animator>()->SetTrigger(trigger);
}

}  // namespace game
