/*
 * Checks the text functions: positions in UTF-8 strings, letter case, comparison, parsing, and the
 * formatting of numbers, templates and dates. Strings are stored as UTF-8, but lengths and indices
 * count UTF-16 units, so a character outside the basic plane takes two. Most tests run through
 * tables of input and expected text. Results follow the invariant culture unless a culture is
 * passed.
 */
#include "platform/core/text.h"

#include <gtest/gtest.h>

#include "platform/core/errors.h"
#include "platform/core/vector.h"

using namespace platform;

namespace {

enum class Gear { Reverse = -1, Neutral, First };
NAMES(Gear, Reverse, Neutral, First)

}  // namespace

TEST(Text, CountsUtf16Units) {
  const std::string text = "aä😀z";  // 1 + 1 + 2 + 1 units
  EXPECT_EQ(TextLength(text), 5);
  EXPECT_EQ(TextAt(text, 3), U'😀');  // its second unit
  EXPECT_THROW(TextAt(text, 5), IndexError);
  EXPECT_THROW(TextAt(text, -1), IndexError);
  // Start and Count are in units. A cut that touches either half of the emoji takes all of it: {1,
  // 2} covers "ä" and the first half and gives "ä😀". A count of 0 is allowed even at the end or
  // inside a pair.
  struct {
    int Start, Count;
    std::string_view Cut;
  } cases[] = {{0, 2, "aä"}, {1, 2, "ä😀"}, {3, 1, "😀"}, {3, 2, "😀z"}, {2, 1, "😀"}, {5, 0, ""}, {3, 0, ""}};
  for (auto& c : cases) EXPECT_EQ(TextCut(text, c.Start, c.Count), c.Cut) << c.Start << " " << c.Count;
  EXPECT_EQ(TextCut(text, 4), "z");
  EXPECT_EQ(TextCut(text, 5), "");
  // {6, 0} starts behind the end, and {4, 2} would end at 6 of 5. With {4, 2147483647} the sum of
  // both does not fit into an int, so a check that adds them would overflow.
  for (auto [start, count] : {std::pair(6, 0), {-1, 1}, {4, 2}, {0, -1}, {4, 2147483647}}) {
    EXPECT_THROW(TextCut(text, start, count), ArgumentRangeError) << start << " " << count;
  }
  // The result is in units, too: "z" is at byte 7 but at unit 4.
  EXPECT_EQ(TextFind(text, "z"), 4);
  // The search starts at 1, but the result counts from the beginning of the text.
  EXPECT_EQ(TextFind("abab", "ab", 1), 2);
  EXPECT_EQ(TextFind(text, "q"), -1);
}

TEST(Text, SurvivesBrokenUtf8) {
  // The literal is split because "\x9Fb" would be read as one longer hex escape. Each of the four
  // invalid bytes counts as one unit, so "b" is at 3 and the length is 6.
  const std::string broken =
      "a\xF0\x9F"
      "b\xFF\xC3";
  EXPECT_EQ(TextLength(broken), 6);
  EXPECT_EQ(TextAt(broken, 1), 0xFFFDu);
  EXPECT_EQ(TextCut(broken, 3, 1), "b");
  EXPECT_EQ(ToUpper(broken).front(), 'A');
  EXPECT_EQ(Trim(broken), broken);
}

TEST(Text, ChangesLetterCase) {
  // The text can grow: "ß" becomes two letters.
  EXPECT_EQ(ToUpper("größe i ы"), "GRÖSSE I Ы");
  // Turkish pairs i with İ and ı with I, so the same word gives another result than without a
  // culture.
  EXPECT_EQ(ToUpper("title", Culture::For("tr")), "TİTLE");
  EXPECT_EQ(ToLower("TITLE"), "title");
  EXPECT_EQ(ToLower("TITLE", Culture::For("tr-TR")), "tıtle");
  EXPECT_EQ(Trim(" \t\n\u00A0 a b\u3000\r\n"), "a b");
  EXPECT_EQ(Trim(" \u2003"), "");
  // Matches are taken from the left and do not overlap: "aa" becomes "b", and the last "a"
  // remains.
  EXPECT_EQ(ReplaceAll("aaa", "aa", "b"), "ba");
  EXPECT_THROW(ReplaceAll("a", "", "b"), ArgumentError);
  EXPECT_TRUE(EqualsIgnoreCase("ÄbC", "äBc"));
  EXPECT_FALSE(EqualsIgnoreCase("ab", "abc"));
}

TEST(Text, ComparesByUtf16Units) {
  EXPECT_EQ(CompareOrdinal("B", "a"), -1);
  EXPECT_EQ(CompareOrdinal("ab", "a"), 1);
  // U+FF5E is above 0xD83D, the first unit of the emoji. In UTF-8 its first byte 0xEF is below
  // 0xF0.
  EXPECT_EQ(CompareOrdinal("\uFF5E", "😀"), 1);  // comparing bytes would give the opposite
  EXPECT_EQ(CompareOrdinal("😀", "😀"), 0);
}

TEST(Text, ParsesNumbersAndTruthValues) {
  struct {
    std::string_view Text;
    std::optional<int> Value;
  } cases[] = {{" +12 ", 12}, {"\t-7\n", -7}, {"+-7", {}}, {"- 7", {}},
               {"1.0", {}},   {"", {}},       {"0x1", {}}, {"1 2", {}}};
  for (auto& c : cases) {
    // The 99 shows that a failed parse overwrites the variable with 0. Spaces around the number
    // and one sign directly before the digits are accepted.
    std::int32_t value = 99;
    EXPECT_EQ(TryParseInt32(c.Text, value), c.Value.has_value()) << c.Text;
    EXPECT_EQ(value, c.Value.value_or(0)) << c.Text;
  }
  EXPECT_THROW(ParseInt32("2147483648"), OverflowError);
  EXPECT_THROW(ParseInt32("x"), FormatError);
  // Numbers too small for the type become 0, while those too large throw.
  EXPECT_EQ(ParseFloat("1e-60"), 0);
  EXPECT_EQ(ParseFloat("0." + std::string(60, '0') + "1"), 0);
  EXPECT_THROW(ParseFloat("1e60"), OverflowError);
  EXPECT_THROW(ParseDouble(std::string(400, '9')), OverflowError);
  EXPECT_EQ(ParseDouble("-1.5e3"), -1500);
  EXPECT_TRUE(ParseBool(" tRUE "));
  EXPECT_THROW(ParseBool("1"), FormatError);
}

TEST(FormatNumber, WritesStandardFormats) {
  const Culture& german = Culture::For("de-DE");
  // Gives the short text, not the digits of the exact value of the float, which is slightly above
  // 0.1.
  EXPECT_EQ(FormatNumber(0.1f), "0.1");
  EXPECT_EQ(FormatNumber(100000.0f), "100000");
  EXPECT_EQ(FormatNumber(16777216.0f), "16777216");
  EXPECT_EQ(FormatNumber(1e20f), "1E+20");
  EXPECT_EQ(FormatNumber(1.5e-7), "1.5E-07");
  EXPECT_EQ(FormatNumber(Mathf::Epsilon), "1E-45");
  EXPECT_EQ(FormatNumber(std::numeric_limits<std::int64_t>::min()), "-9223372036854775808");
  EXPECT_EQ(FormatNumber(-Mathf::Infinity, "F2"), "-Infinity");
  // Rounding works on the decimal digits as written: 2.675 is stored as slightly less, yet gives
  // 2.68. A result of all zeros loses its minus sign, as for -0.004, and 999.995 carries into a
  // new digit.
  struct {
    double Value;
    std::string_view Format, Text;
  } cases[] = {{2.675, "F2", "2.68"},
               {-0.004, "F2", "0.00"},
               {999.995, "F2", "1000.00"},
               {12, "F0", "12"},
               {1234567.891, "N1", "1,234,567.9"},
               {-1234, "N0", "-1,234"},
               {0.256, "P0", "26 %"},
               {12345, "E2", "1.23E+004"},
               {0.00012345, "G3", "0.000123"},
               {0, "F1", "0.0"},
               {5e22, "F0", "50000000000000000000000"}};
  for (auto& c : cases) EXPECT_EQ(FormatNumber(c.Value, c.Format), c.Text) << c.Value << " " << c.Format;
  EXPECT_EQ(FormatNumber(1234.5, "N2", german), "1.234,50");
  // The precision counts digits without the sign.
  EXPECT_EQ(FormatNumber(-7, "D3"), "-007");
  // Negative integers are written in two's complement, here with 32 bits. The case of the letter X
  // decides that of the digits.
  EXPECT_EQ(FormatNumber(255, "X4") + FormatNumber(-1, "x"), "00FFffffffff");
  EXPECT_THROW(FormatNumber(1.5, "D2"), FormatError);
  EXPECT_THROW(FormatNumber(1, "Q"), FormatError);
}

TEST(FormatNumber, WritesCustomFormats) {
  // Sections are for positive, negative and zero values. The rounded value counts: 0.1 becomes 0
  // in "+0" and so takes "none", and -0.2 in "0;(0)" gives a plain "0". Commas before the point
  // divide by 1000 each, so "0,,.0M" turns 1500000 into 1.5M. Digits fill a picture from the
  // right, and the leftmost place takes the rest: "000-000" gives 1234-567. An escaped percent
  // sign does not multiply by 100.
  struct {
    double Value;
    std::string_view Picture, Text;
  } cases[] = {{1.25, "0.0", "1.3"},
               {0.5, "#.##", ".5"},
               {0, "#.##", ""},
               {7, "00.00", "07.00"},
               {1234567, "#,##0", "1,234,567"},
               {12, "#,##0", "12"},
               {1234.5, "#,##0.00", "1,234.50"},
               {-3, "0.0", "-3.0"},
               {0.256, "0.0%", "25.6%"},
               {1500000, "0,,.0M", "1.5M"},
               {3, "+0;-0;none", "+3"},
               {-3, "+0;-0;none", "-3"},
               {0.1, "+0;-0;none", "none"},
               {5, "0 'km'", "5 km"},
               {5, "0\\%", "5%"},
               {-0.2, "0;(0)", "0"},
               {1234567, "000-000", "1234-567"},
               {1.999, "0.0#", "2.0"},
               {12.3456, "0.###", "12.346"}};
  for (auto& c : cases) EXPECT_EQ(FormatNumber(c.Value, c.Picture), c.Text) << c.Value << " " << c.Picture;
}

TEST(FormatText, FillsTemplates) {
  EXPECT_EQ(FormatText("{0} {1:0.0} {{", "a", 2.25), "a 2.3 {");
  EXPECT_EQ(FormatText("{{}}"), "{}");  // braces are unescaped even without arguments
  // Null pointers and empty optionals are written as nothing.
  EXPECT_EQ(FormatText("[{0}{1}{2}]", nullptr, std::optional<int>(), static_cast<const char*>(nullptr)), "[]");
  // A positive width aligns to the right, a negative one to the left.
  EXPECT_EQ(FormatText("{1,5}|{0,-5}|", true, 0.1f), "  0.1|True |");
  // The format is passed on to each component of the vector.
  EXPECT_EQ(FormatText("{0} {1:F1} {2}", Gear::First, Vector3(1, 2, 3), U'ß'), "First (1.0, 2.0, 3.0) ß");
  EXPECT_EQ(FormatText(Culture::For("de"), "{0:N1}", 1234.5), "1.234,5");
  // With a single argument, {1} is out of range. The width -2147483648 has no positive counterpart
  // in an int, so it must be rejected before its sign is removed.
  for (auto bad :
       {"{1}", "{", "}", "{0", "{x}", "{-1}", "{}", "{99999999999}", "{0,999999999}", "{0,-2147483648}", "{0:Q}"}) {
    EXPECT_THROW(FormatText(bad, 1), FormatError) << bad;
  }
}

TEST(FormatDate, WritesAndReads) {
  // A tick is 100 ns, so a day has 86400 * 10'000'000 of them. The last term is 7.1234567 seconds,
  // of which "fff" keeps .123.
  constexpr std::int64_t Day = 864000000000, Moment = 738944 * Day + 15 * Day / 24 + 71234567;  // 2024-02-29 15:00:07
  EXPECT_EQ(FormatDate(0, "yyyy-MM-dd"), "0001-01-01");
  EXPECT_EQ(FormatDate(Moment, "yyyy-MM-dd HH:mm:ss.fff"), "2024-02-29 15:00:07.123");
  // Quotes and the backslash protect letters that would otherwise be read as parts of the date.
  EXPECT_EQ(FormatDate(Moment, "ddd, d MMM yy h:mm tt 'at' \\d"), "Thu, 29 Feb 24 3:00 PM at d");
  // A single "d" stands for the short date of the culture, not for the day.
  EXPECT_EQ(FormatDate(Moment, "d", Culture::For("de-DE")), "29.02.2024");
  EXPECT_EQ(FormatDate(Moment, "d MMMM", Culture::For("ru")), "29 февраля");
  EXPECT_THROW(FormatDate(-1, "yyyy"), ArgumentRangeError);
  std::int64_t ticks;
  EXPECT_TRUE(TryParseDate("2024-02-29_150007", "yyyy-MM-dd_HHmmss", ticks));
  EXPECT_EQ(FormatDate(ticks, "yyyy-MM-dd HH:mm:ss"), "2024-02-29 15:00:07");
  // In order: no leap year, hour 25, missing seconds, a month of one digit, text left over, and
  // nothing at all.
  for (auto bad :
       {"2023-02-29_150007", "2024-02-29_250007", "2024-02-29_1500", "2024-2-29_150007", "2024-02-29_150007x", ""}) {
    EXPECT_FALSE(TryParseDate(bad, "yyyy-MM-dd_HHmmss", ticks)) << bad;
  }
}

TEST(Culture, HasTheFormatsOfLanguages) {
  EXPECT_EQ(Culture::For("pl-PL").Language, "pl");
  EXPECT_EQ(Culture::For("en-US").DatePattern, "MM/dd/yyyy");
  EXPECT_THROW(Culture::For("no language"), ArgumentError);
  EXPECT_THROW(Culture::For("xx"), ArgumentError);
  Culture::SetCurrent(Culture::For("de"));
  EXPECT_EQ(Culture::Current().Decimal, ",");
  EXPECT_EQ(ToText(1.5f), "1.5");  // commas are used only if a culture is passed
  // The current culture is global, so the German one must not remain for later tests.
  Culture::SetCurrent(Culture::Invariant());
}
