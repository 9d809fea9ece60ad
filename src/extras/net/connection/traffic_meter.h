#pragma once

#include "framework/framework.h"

namespace game {

/// Sums up amounts, such as bytes, over the last `window` seconds.
class TrafficMeter {
 public:
  explicit TrafficMeter(float window) : window(window) {}
  float Add(std::uint32_t amount, float now);  // returns the start time of the window
  std::uint32_t SumInWindow(float now);

 private:
  struct Sample {
    float Time = 0;
    std::uint32_t Amount = 0;
  };
  void Expire(float now);

  float window;  // seconds
  std::array<Sample, 100> samples;
  int current = 0;
};

}  // namespace game
