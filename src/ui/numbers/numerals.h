#pragma once

#include "framework/framework.h"
#include "platform/core/fields.h"

namespace game {

struct RomanNumerals {
  static std::string ToRoman(std::int32_t number);       // empty for numbers below 1
  static std::int32_t FromRoman(std::string_view text);  // stops at the first character that is invalid or out of order
};

/// Holds the endings of "1st", "2nd", "3rd" and "4th".
struct OrdinalSuffixes {
  std::string First, Second, Third, Other;
  RECORD(First, Second, Third, Other)

  const std::string& For(std::int32_t number) const;
};

}  // namespace game
