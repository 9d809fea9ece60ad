/*
 * Shows Current minus Base and rewrites the label whenever SetValue or SetBase changes one of
 * them. AnimateTo stores the goal in Target and starts Count, which moves Current there through
 * SetValue.
 */
#include "ui/numbers/delta_counter_view.h"

#include "platform/animation/animator.h"
#include "platform/ui/text.h"
#include "ui/numbers/number_text.h"

namespace game {

void DeltaCounterView::SetValue(std::int64_t value) {
  Current = value;
  UpdateLabel();
}

void DeltaCounterView::SetBase(std::int64_t value) {
  Base = value;
  UpdateLabel();
}

void DeltaCounterView::AnimateTo(std::int64_t value) {
  if (isCounting) {
    StopAllCoroutines();
    // Stopping leaves Current midway, so the old goal is shown first and the new count starts from
    // it.
    SetValue(Target);
  }
  Target = value;
  StartCoroutine(Count());
}

void DeltaCounterView::UpdateLabel() { Label->SetContent(NumberText::FormatLong(Current - Base)); }

Routine DeltaCounterView::Count() {
  const ScopeExit done([self = Ref<DeltaCounterView>(this)] {
    if (self) self->isCounting = false;
  });
  isCounting = true;
  // A distance of 0 would divide by zero below, so it goes straight to the trigger.
  if (const auto distance = static_cast<float>(std::abs(Target - Current)); distance > 0) {
    // Up to a distance of 500 the interval is 0.01, beyond that 5 / distance: 1000 gives 0.005 and
    // a step of 4.
    const float interval = std::min(distance / 100, 5.0f) / distance;
    const std::int64_t step = TruncToInt64(std::ceil(0.02f / interval));
    co_await Seconds(interval);
    while (std::abs(Target - Current) > step) {
      SetValue(Current + (Target > Current ? step : -step));
      co_await Seconds(interval);
    }
  }
  // The loop stops within one step of the goal, so the remainder is covered here and Target is
  // never overshot.
  SetValue(Target);
  if (auto animator = GetComponent<Animator>()) animator->SetTrigger(DoneTrigger);
}

}  // namespace game
