#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class RevealClip;
class TooltipSource;

/// Shows a value as full segments and a partly filled one.
class SegmentedFillBar : public Behaviour {
 public:
  Color FullColor = Color::White, PartialColor = Color::Gray;
  std::int64_t MaxValue = 0, SegmentSize = 1;
  std::vector<Ref<RevealClip>> Segments;  // each has a graphic
  Ref<Text> CountText;
  Ref<TooltipSource> ValueTip;
  FIELDS(Behaviour, FullColor, PartialColor, MaxValue, SegmentSize, Segments, CountText, ValueTip)

  void Configure(std::int64_t maxValue, std::int64_t segmentSize);
  void SetValue(std::int64_t value);  // throws DivideByZeroError if the segment size is 0
};

}  // namespace game
