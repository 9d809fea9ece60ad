#pragma once

#include "framework/event.h"

namespace game {

struct RomanNumerals {
  static std::string ToRoman(std::int32_t number);       // empty below 1
  static std::int32_t FromRoman(std::string_view text);  // as far as it can be read
};

/// The endings of "1st", "2nd", "3rd" and "4th".
struct OrdinalSuffixes {
  std::string First, Second, Third, Other;
  RECORD(First, Second, Third, Other)

  const std::string& For(std::int32_t number) const;
};

/// Tells an entity how much of something is done.
struct Fraction01 : EcsEvent {
  explicit Fraction01(float value = 0) : Value(Mathf::Clamp01(value)) {}
  float Value;
  FIELDS(EcsEvent, Value)
};

}  // namespace game
