/*
 * Draws a clock that counts down by itself between calls of SetTime, and rewrites its text only
 * when the whole second changes or Dirty is set.
 */
#include "battle/hud/timers/timer_view.h"

namespace game {

void HudTimerView::SetSeconds(float seconds) {
  seconds = std::max(seconds, 0.0f);
  if (!Dirty && Mathf::Approximately(seconds, Remaining)) return;
  auto animator = GetComponent<Animator>();
  if (animator->IsActiveAndEnabled()) {
    animator->SetFloat(UnderTenParameter, seconds < 10 ? 1 : 0);
    animator->SetBool(UnderMinuteFlag, seconds < 60);
  }
  // The fraction is cut off, so 59.9 shows as 0:59, in step with UnderMinuteFlag.
  int whole = TruncToInt32(seconds);
  if (Dirty || static_cast<float>(whole) != ShownSeconds) DrawSeconds(whole);
  Remaining = seconds;
  ShownSeconds = static_cast<float>(whole);
}

void HudTimerView::SetTime(float seconds, bool isRunning) {
  Running = isRunning;
  SetSeconds(seconds);
}

void HudTimerView::DrawSeconds(int seconds) {
  Dirty = false;
  GetComponent<Text>()->SetContent(FormatMinutesSeconds(seconds));
}

// 125 seconds give 2:05.
std::string HudTimerView::FormatMinutesSeconds(int seconds) { return FormatText(Format, seconds / 60, seconds % 60); }

void HudTimerView::Update() {
  if (Running && Remaining > 0) SetSeconds(Remaining - Time::DeltaTime());
}

}  // namespace game
