#pragma once

#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

class RevealBar;

/// Shows a total in equal steps, and fills in the latest gain segment by segment.
class SegmentedProgressBar : public Behaviour {
 public:
  static constexpr Color FullColour{132 / 255.0f, 246 / 255.0f, 246 / 255.0f, 1};
  static constexpr Color CurrentColour{128 / 255.0f, 128 / 255.0f, 128 / 255.0f, 1};

  std::vector<Ref<RevealBar>> Segments;
  Ref<Text> GainText, AmountText, Label;
  Ref<GameObject> SummaryObject1, SummaryObject2, SummaryObject3, SummaryObject4, SummaryObject5;
  std::vector<LocalizedKey> SummaryKeys;  // one for each `variant` of ShowSummary
  float Delay = 0.3f;                     // seconds before each segment
  FIELDS(Behaviour, Segments, GainText, AmountText, Label, SummaryObject1, SummaryObject2, SummaryObject3,
         SummaryObject4, SummaryObject5, SummaryKeys, Delay)
  std::vector<float> PreviousFills;
  std::int64_t Total = 0, Step = 0;
  std::int32_t Gained = 0;

  void Setup(std::int64_t total, std::int64_t step, std::int32_t gained);  // shows the state before the gain
  void StartFillAnimation();
  void ShowSummary(std::int32_t amount, std::uint8_t variant, bool flag);

 private:
  float FillOf(std::int64_t segment, std::int64_t total) const;
  Routine Fill(std::int64_t first);
};

}  // namespace game
