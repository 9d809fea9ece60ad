/*
 * Converts between integers and Roman numerals with one shared table, and picks the ending of an
 * ordinal number.
 */
#include "ui/numbers/numerals.h"

#include "platform/core/mathf.h"
#include "platform/core/random.h"
#include "platform/core/text.h"

namespace game {
namespace {

struct Numeral {
  std::int32_t Value;
  std::string_view Symbol;
};

// Both conversions walk this table once from top to bottom, so the order matters: the pairs must
// stand before their first letter, or "CM" would be read as "C". 1994 becomes M, CM, XC, IV.
constexpr Numeral largestFirst[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
                                    {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
                                    {5, "V"},    {4, "IV"},   {1, "I"}};

}  // namespace

std::string RomanNumerals::ToRoman(std::int32_t number) {
  std::string text;
  for (auto [value, symbol] : largestFirst) {
    for (; number >= value; number -= value) text += symbol;
  }
  return text;
}

std::int32_t RomanNumerals::FromRoman(std::string_view text) {
  // The view below points into this string, so it must live as long as the loop.
  const std::string capitals = ToUpper(text);
  std::string_view rest = capitals;
  std::int32_t total = 0;
  for (auto [value, symbol] : largestFirst) {
    // Repeats are not limited, so "IIII" gives 4. Text without a valid start gives 0.
    for (; rest.starts_with(symbol); rest.remove_prefix(symbol.size())) total = WrapAdd(total, value);
  }
  return total;
}

const std::string& OrdinalSuffixes::For(std::int32_t number) const {
  // Numbers whose tens digit is 1 take the common ending: 12 and 112 use Other, while 22 uses
  // Second.
  if (number % 100 / 10 == 1) return Other;
  switch (number % 10) {
    case 1:
      return First;
    case 2:
      return Second;
    case 3:
      return Third;
    default:
      return Other;
  }
}

}  // namespace game
