/*
 * Waits Delay before each bar, then animates it to its share of Total: with Total 250 and Step
 * 100, four bars end at 1, 1, 0.5 and 0.
 */
#include "extras/ui/gauges/segment_reveal.h"

#include "ui/gauges/moving_bars.h"

namespace game {

Routine SegmentRevealRoutine(SegmentReveal reveal, int startIndex) {
  co_await Seconds(reveal.Delay);
  for (int index = startIndex; index < std::ssize(reveal.Bars); ++index) {
    const float fraction = static_cast<float>(reveal.Total - index * reveal.Step) / static_cast<float>(reveal.Step);
    At(reveal.Bars, index)->AnimateTo(At(reveal.StartFractions, index), Mathf::Clamp01(fraction));
    co_await Seconds(reveal.Delay);
  }
}

}  // namespace game
