#pragma once

#include "framework/framework.h"

namespace game {

class RevealBar;

/// Fills a row of bars, one after the other, each with a step of the total.
struct SegmentReveal {
  std::vector<Ref<RevealBar>> Bars;
  std::vector<float> StartFractions;
  float Delay = 0;  // seconds
  std::int64_t Total = 0, Step = 1;
};
Routine SegmentRevealRoutine(SegmentReveal reveal, int startIndex);

}  // namespace game
