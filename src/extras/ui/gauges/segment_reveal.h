#pragma once

#include "framework/framework.h"

namespace game {

class RevealBar;

/// Fills several bars one after the other, each with a part of the total.
struct SegmentReveal {
  std::vector<Ref<RevealBar>> Bars;
  std::vector<float> StartFractions;
  float Delay = 0;  // seconds
  std::int64_t Total = 0, Step = 1;
};
Routine SegmentRevealRoutine(SegmentReveal reveal, int startIndex);

}  // namespace game
