/*
 * Setup stores the figures and shows the segments as they were before the gain; StartFillAnimation
 * then fills them up to the new total. Setup has to come first, because Step is 0 until then and
 * Fill reads PreviousFills.
 */
#include "extras/ui/gauges/segmented_progress_bar.h"

#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"
#include "ui/gauges/moving_bars.h"

namespace game {

float SegmentedProgressBar::FillOf(std::int64_t segment, std::int64_t total) const {
  // With total 250 and Step 100, segment 1 gives 1.5, cut to 1, segment 2 gives 0.5 and segment 3
  // gives 0.
  return Mathf::Clamp01(static_cast<float>(total - segment * Step) / static_cast<float>(Step));
}

void SegmentedProgressBar::Setup(std::int64_t total, std::int64_t step, std::int32_t gained) {
  const std::int64_t full = Divide(total, step);
  Total = total;
  Step = step;
  Gained = gained;
  PreviousFills.clear();
  for (std::int64_t i = 0; i < std::ssize(Segments); ++i) {
    float fill = PreviousFills.emplace_back(FillOf(i, total - gained));
    Segments[i]->AnimateTo(fill, fill);
    if (i > full) continue;
    // Colours already follow the new total, while the fills still show the old one.
    Segments[i]->PartA()->SetColor(i < full ? FullColour : CurrentColour);
    Segments[i]->PartB()->SetColor(i < full ? FullColour : CurrentColour);
  }
  Label->SetContent(FormatText("{0} / {1}", total, std::ssize(Segments) * step));
}

void SegmentedProgressBar::StartFillAnimation() {
  // Segments before the one where the old total ended are already full, so they are skipped. A
  // negative old total starts at 0.
  std::int64_t first = std::max<std::int64_t>(Divide(Total - Gained, Step), 0);
  if (first < std::ssize(Segments)) StartCoroutine(Fill(first));
}

Routine SegmentedProgressBar::Fill(std::int64_t first) {
  for (std::int64_t i = first; i < std::ssize(Segments); ++i) {
    co_await Seconds(Delay);
    Segments[i]->AnimateTo(At(PreviousFills, i), FillOf(i, Total));
  }
}

void SegmentedProgressBar::ShowSummary(std::int32_t amount, std::uint8_t variant, bool flag) {
  // A positive amount uses the first key; otherwise `variant` selects the key and must be a valid
  // position in SummaryKeys.
  const bool hasAmount = amount > 0;
  if (hasAmount) {
    AmountText->SetContent(FormatText(At(SummaryKeys, 0).Text(), amount));
    SummaryObject2->SetActive(variant != 0);
  } else {
    GainText->SetContent(FormatText(At(SummaryKeys, variant).Text(), Gained));
  }
  UiExt::SetActive(GainText, !hasAmount && Gained > 0);
  SummaryObject1->SetActive(hasAmount);
  SummaryObject3->SetActive(hasAmount);
  SummaryObject4->SetActive(variant != 0);
  SummaryObject5->SetActive(flag);
}

}  // namespace game
