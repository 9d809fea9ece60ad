/*
 * Picks a number format and applies it with the current culture.
 */
#include "ui/numbers/number_text.h"

namespace game {

std::string NumberText::FormatInt(std::int32_t value) { return FormatLong(value); }

std::string NumberText::FormatLong(std::int64_t value) { return FormatNumber(value, WholeFormat, Culture::Current()); }

std::string NumberText::FormatDouble(double value) {
  // A whole value gets no decimals and others get two: 3.0 uses N0, 2.5 uses N2.
  bool isWhole = value == TruncToInt32(value);
  return FormatNumber(value, isWhole ? WholeFormat : FractionFormat, Culture::Current());
}

}  // namespace game
