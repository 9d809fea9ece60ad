#pragma once

#include "framework/framework.h"

namespace game {

/// Formats durations like a clock: "1:02:05" from one hour on, "02:05" below.
class TimeFormat {
 public:
  static std::string FormatDuration(float seconds);  // negative durations count as 0
  static std::string& AppendDuration(std::string& text, float seconds);
  static std::string FormatWhole(double seconds);  // whole seconds, without the fraction
  static std::string TwoDigits(int number);
};

struct TimeText {
  static std::string MinutesSeconds(int seconds);  // "2:05"
};

}  // namespace game
