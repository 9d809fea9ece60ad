/*
 * Counts a displayed number up or down in a coroutine, or sets it at once. A new count first
 * completes the old one, and disabling the object also jumps to Target, so no count stays half
 * done.
 */
#include "extras/ui/numbers/stepped_counter.h"

#include "platform/animation/animator.h"
#include "platform/ui/text.h"
#include "ui/numbers/number_text.h"

namespace game {

void SteppedCounterText::Refresh() { Text->SetContent(NumberText::FormatLong(Shown)); }

void SteppedCounterText::SetImmediate(std::int64_t value) {
  StopCoroutine(running);
  isCounting = false;
  Shown = value;
  Refresh();
}

void SteppedCounterText::AnimateTo(std::int64_t value) {
  // Must come before Target changes, because it jumps to the old Target.
  FinishCount();
  Target = value;
  if (!GetGameObject()->ActiveInHierarchy()) return SetImmediate(value);
  isCounting = true;
  running = StartCoroutine(Count(value));
}

void SteppedCounterText::FinishCount() {
  if (isCounting) SetImmediate(Target);
}

Routine SteppedCounterText::Count(std::int64_t target) {
  const float difference = static_cast<float>(target - Shown), amount = std::fabs(difference);
  // For a difference of 600, the delay is 5 / 600, about 0.0083 s, and the step is 2.4 rounded up
  // to 3. A zero difference would divide by zero, hence the fixed delay.
  const float delay = amount > 0 ? std::fmin(amount / 100, 5) / amount : 0.01f;
  const std::int64_t step = TruncToInt64(std::ceil(0.02f / delay));
  co_await Seconds(delay);
  while (std::abs(target - Shown) > step) {
    Shown += difference >= 0 ? step : -step;
    Refresh();
    co_await Seconds(delay);
  }
  // Covers the remainder, so the count never overshoots.
  Shown = target;
  isCounting = false;
  Refresh();
  GetComponent<Animator>()->SetTrigger(CountedTrigger);
}

}  // namespace game
