#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class RevealClip;
class TooltipSource;

/// A value as full segments and one that is partly filled.
class SegmentedFillBar : public Behaviour {
 public:
  Color FullColor = Color::White, PartialColor = Color::Gray;
  std::int64_t MaxValue = 0, SegmentSize = 1;
  std::vector<Ref<RevealClip>> Segments;  // each with a graphic
  Ref<Text> CountText;
  Ref<TooltipSource> ValueTip;
  FIELDS(Behaviour, FullColor, PartialColor, MaxValue, SegmentSize, Segments, CountText, ValueTip)

  void Configure(std::int64_t maxValue, std::int64_t segmentSize);
  void SetValue(std::int64_t value);  // DivideByZeroError for segments of no size
};

}  // namespace game
