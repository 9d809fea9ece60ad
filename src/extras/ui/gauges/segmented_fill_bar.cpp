/*
 * Splits a value into full segments and a remainder, and sets the ends, colours and texts from
 * them. MaxValue appears only in the tooltip and does not limit the value.
 */
#include "extras/ui/gauges/segmented_fill_bar.h"

#include "platform/ui/graphic.h"
#include "platform/ui/text.h"
#include "ui/layout/reveal_clip.h"
#include "ui/tooltips/tooltip.h"

namespace game {

void SegmentedFillBar::Configure(std::int64_t maxValue, std::int64_t segmentSize) {
  MaxValue = maxValue;
  SegmentSize = segmentSize;
}

void SegmentedFillBar::SetValue(std::int64_t value) {
  const std::int64_t full = Divide(value, SegmentSize);
  // With value 250 and size 100, `full` is 2 and `part` is 0.5, so the third segment is half
  // filled.
  const float part = static_cast<float>(value - full * SegmentSize) / static_cast<float>(SegmentSize);
  for (std::int64_t i = 0; i < std::ssize(Segments); ++i) {
    Segments[i]->SetEnd(i < full ? 1 : i == full ? part : 0);
    if (i <= full) Segments[i]->GetComponent<Graphic>()->SetColor(i < full ? FullColor : PartialColor);
  }
  CountText->SetContent(FormatText("({0})", full));
  ValueTip->Text = FormatText("{0} / {1}", value, MaxValue);
}

}  // namespace game
