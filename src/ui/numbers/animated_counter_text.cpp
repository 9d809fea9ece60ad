/*
 * Counts a displayed number to its new value in a coroutine. The target is stored as soon as
 * counting starts, so Value() is ahead of the text until the coroutine ends. Each new number first
 * stops the running count, so two never write to the label together.
 */
#include "ui/numbers/animated_counter_text.h"

#include "platform/animation/animator.h"

namespace game {

void AnimatedCounterText::ShowValue(std::int64_t number) const {
  Text->SetContent(FormatText(Culture::Current(), Format, number));
}

void AnimatedCounterText::SetCounting(bool isCounting) const {
  if (auto animator = GetComponent<Animator>()) animator->SetBool(CountingFlag, isCounting);
}

void AnimatedCounterText::Stop() {
  StopCoroutine(running);
  running = {};
  SetCounting(false);
}

void AnimatedCounterText::AnimateTo(std::int64_t target) {
  if (target == value) return;
  Stop();
  // An inactive object cannot run a coroutine. The value is then only stored, and OnEnable counts
  // up to it from 0.
  if (GetGameObject()->ActiveInHierarchy()) running = StartCoroutine(Count(value == Unset ? 0 : value, target));
  value = target;
}

void AnimatedCounterText::SetImmediate(std::int64_t number) {
  Stop();
  value = number;
  ShowValue(number);
  // A number set before OnEnable should appear at once, so the next OnEnable skips its count from
  // 0.
  skipIntro = !isShown || !GetGameObject()->ActiveInHierarchy();
}

void AnimatedCounterText::OnEnable() {
  if (!skipIntro && value != Unset) running = StartCoroutine(Count(0, value));
  skipIntro = false;
  isShown = true;
}

Routine AnimatedCounterText::Count(std::int64_t from, std::int64_t to) {
  if (to > from) SetCounting(true);
  std::int64_t shown = from;
  float elapsed = 0;
  while (elapsed < Duration && !Mathf::Approximately(static_cast<float>(shown), static_cast<float>(to))) {
    float progress = Curve.Evaluate(Mathf::Clamp01(elapsed / Duration));
    // From 100 to 200 at progress 0.5, this shows 150.
    shown = from + TruncToInt64(progress * static_cast<float>(to - from));
    ShowValue(shown);
    co_await NextFrame();
    elapsed += Time::DeltaTime();
  }
  // The loop may stop at a truncated or only approximately equal number, so the exact target is
  // written last.
  ShowValue(to);
  SetCounting(false);
}

}  // namespace game
