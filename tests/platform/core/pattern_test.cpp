/*
 * Checks regular expressions on UTF-8 text: match positions, replacement, splitting, letters
 * beyond ASCII, and the refusal of bad or too costly patterns. An invalid pattern fails in the
 * constructor with ArgumentError, while a search that takes too much work fails with FormatError.
 */
#include "platform/core/pattern.h"

#include <gtest/gtest.h>

#include "platform/core/errors.h"
#include "platform/core/text.h"

using namespace platform;

TEST(TextPattern, PositionsOfMatchesFitTextCut) {
  TextPattern token("\\[(\\d+):([^\\]]*)(x)?\\]");
  const std::string text = "😀 ä [3:Nöl][12:b]";
  auto matches = token.FindAll(text);
  ASSERT_EQ(matches.size(), 2u);
  // Positions count UTF-16 units: the emoji takes 2, then space, ä and space make 5. In bytes it
  // would be 8.
  EXPECT_EQ(matches[0].Start, 5);
  // The optional group (x)? takes no part in the match and appears as an empty text.
  EXPECT_EQ(matches[1].Groups, (std::vector<std::string>{"[12:b]", "12", "b", ""}));
  for (auto& match : matches) EXPECT_EQ(TextCut(text, match.Start, match.Length), match.Text);
  EXPECT_FALSE(token.Find("[]"));
}

TEST(TextPattern, ReplacesAndSplits) {
  // $$ gives one dollar sign. $9 names no group and the last $ names nothing, so both stay as
  // written.
  EXPECT_EQ(TextPattern("(\\w+)@(?<host>\\w+)").Replace("a@b c@d", "${host}.$1 $$ $9 $"), "b.a $ $9 $ d.c $ $9 $");
  // After an empty match, the search continues at the next whole character.
  EXPECT_EQ(TextPattern("x*").Replace("äxa", "-"), "-ä--a-");
  EXPECT_EQ(TextPattern("[a-z]", true).Replace("aB1", [](auto& m) { return m.Text + std::to_string(m.Start); }),
            "a0B11");
  // The comma at the end leaves an empty last piece.
  EXPECT_EQ(TextPattern(",\\s*").Split("a, b,c,"), (std::vector<std::string>{"a", "b", "c", ""}));
}

TEST(TextPattern, MatchesLettersOfOtherAlphabets) {
  EXPECT_TRUE(TextPattern("^\\w+$").IsMatch("Жук"));
  EXPECT_TRUE(TextPattern("^жУК$", true).IsMatch("Жук"));
  // The range covers the capitals А to Я, so it matches the first letter Ж.
  EXPECT_TRUE(TextPattern("^[\\u0410-\\u042F]").IsMatch("Жук"));
}

TEST(TextPattern, RefusesInvalidAndExpensivePatterns) {
  for (auto bad : {"(", "[a", "a{2,1}", "(?<n>a)(?<n>b)", "\xFF"}) EXPECT_THROW(TextPattern{bad}, ArgumentError) << bad;
  // The nested repeats can split sixty letters in exponentially many ways before failing at the
  // "!", so the search must give up with an error.
  EXPECT_THROW(TextPattern("(a+)+$").IsMatch(std::string(60, 'a') + "!"), FormatError);
  EXPECT_THROW(TextPattern(std::string(100000, '(')), ArgumentError);
  // Broken bytes are refused in a pattern but accepted in the searched text. The literal is split
  // because "\xF0b" would be read as one longer hex escape.
  EXPECT_TRUE(
      TextPattern("b").IsMatch("a\xFF\xF0"
                               "b"));  // invalid UTF-8
  // A long but simple repeat must not run into the limits that stop the costly pattern.
  EXPECT_TRUE(TextPattern("(?:a|b)*c").IsMatch(std::string(50000, 'a') + "c"));
}
