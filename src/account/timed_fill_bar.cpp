/*
 * Moves a download bar by elapsed time and received bytes.
 */
#include "account/timed_fill_bar.h"

namespace game {

REGISTER(TimedFillBar);
REGISTER(DownloadProgressSource);

void TimedFillBar::Tick(const DownloadProgress& state) const {
  const float share = Mathf::Clamp01((Time::RealtimeSinceStartup() - state.StartTime) / Duration);
  const float early = share * Gain;
  // With 3 * `Gain` bytes in total, none received and half of `Duration` gone, this is 0.5 / 4 =
  // 0.125.
  const float fill = state.TotalBytes > 0 ? (state.DownloadedBytes + early) / (state.TotalBytes + Gain) : share;
  if (fill * MaxFill > Bar->Value()) Bar->SetValue(fill * MaxFill);
  if (state.Pending == 0) Bar->SetValue(1);
}

}  // namespace game
