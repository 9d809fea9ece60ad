/*
 * Checks Roman numerals in both directions and the choice of English ordinal endings.
 */
#include "ui/numbers/numerals.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(Numerals, RomanNumeralsAreWrittenAndRead) {
  const std::pair<int, const char*> cases[] = {{1, "I"},    {4, "IV"},  {9, "IX"},
                                               {14, "XIV"}, {40, "XL"}, {1994, "MCMXCIV"}};
  for (auto [number, text] : cases) {
    EXPECT_EQ(RomanNumerals::ToRoman(number), text);
    EXPECT_EQ(RomanNumerals::FromRoman(text), number);
  }
  // Zero has no Roman numeral and gives an empty text.
  EXPECT_EQ(RomanNumerals::ToRoman(0), "");
}

TEST(Numerals, NumbersFromElevenToNineteenEndInTh) {
  const OrdinalSuffixes suffixes{"st", "nd", "rd", "th"};
  std::string all;
  // The last digit decides, as in 21 and 101, unless the last two are 11 to 13, as in 111. Zero
  // and -1 take "th".
  for (int number : {1, 21, 101, 11, 12, 13, 111, 22, 23, 0, -1}) all += suffixes.For(number) + " ";
  EXPECT_EQ(all, "st st st th th th th nd rd th th ");
}

}  // namespace
}  // namespace game
