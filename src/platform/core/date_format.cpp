/*
 * Converts between text and a date held as ticks since 1 January of year 1. FormatDate and
 * TryParseDate both let ReadPattern cut the format into runs of one letter and literal text, then
 * handle the pieces in order. Formatting splits the ticks into fields first and appends one piece
 * after another. Parsing consumes the text from the left, gathers the fields and checks them
 * together at the end. The short formats "d" and "t" and the empty format stand for patterns of
 * the culture in FormatDate only.
 */
#include <algorithm>
#include <chrono>

#include "platform/core/text.h"

namespace platform {
namespace {

constexpr std::int64_t Second = 10'000'000;  // ticks
constexpr std::int64_t Day = 86'400 * Second;
constexpr std::int64_t DaysTo1970 = 719'162;
// The first day past the valid range, so the last valid tick is one below this many days.
constexpr std::int64_t DaysTo10000 = 3'652'059;

/// One letter repeated ("yyyy"), or a piece of literal text.
struct Piece {
  char Letter;  // 0 for text
  int Count;
  std::string Text;
};

std::vector<Piece> ReadPattern(std::string_view pattern) {
  std::vector<Piece> pieces;
  for (std::size_t i = 0; i < pattern.size(); ++i) {
    char c = pattern[i];
    if (std::string_view("yMdHhmsftF").find(c) != std::string_view::npos) {
      // A run that reaches the end of the pattern yields npos, which the minimum turns into the
      // pattern's size.
      std::size_t end = std::min(pattern.find_first_not_of(c, i), pattern.size());
      pieces.push_back({c, static_cast<int>(end - i), {}});
      i = end - 1;
    } else if (c == '\'' || c == '"') {
      // Without a closing quote, the rest of the pattern is literal text.
      std::size_t end = std::min(pattern.find(c, i + 1), pattern.size());
      pieces.push_back({0, 0, std::string(pattern.substr(i + 1, end - i - 1))});
      i = end;
    } else {
      // A backslash makes the next character literal; at the very end it stands for itself.
      if (c == '\\' && i + 1 < pattern.size()) c = pattern[++i];
      pieces.push_back({0, 0, std::string(1, c)});
    }
  }
  return pieces;
}

std::string Padded(std::int64_t number, int width) {
  std::string text = std::to_string(number);
  if (static_cast<int>(text.size()) < width) text.insert(0, width - text.size(), '0');
  return text;
}

}  // namespace

std::string FormatDate(std::int64_t ticks, std::string_view format, const Culture& culture) {
  if (ticks < 0 || ticks >= DaysTo10000 * Day)
    throw ArgumentRangeError("not a valid date: " + std::to_string(ticks) + " ticks");
  // The joined pattern contains at least the space, so this call cannot lead back here.
  if (format.empty()) return FormatDate(ticks, culture.DatePattern + " " + culture.TimePattern, culture);
  if (format == "d") return FormatDate(ticks, culture.DatePattern, culture);
  if (format == "t") return FormatDate(ticks, culture.TimePattern, culture);

  std::chrono::sys_days day{std::chrono::days(ticks / Day - DaysTo1970)};
  std::chrono::year_month_day date(day);
  int year = static_cast<int>(date.year());
  unsigned month = static_cast<unsigned>(date.month()), weekday = std::chrono::weekday(day).c_encoding();
  std::int64_t seconds = ticks % Day / Second, hour = seconds / 3600;
  std::string text;
  for (auto& [letter, count, literal] : ReadPattern(format)) {
    switch (letter) {
      case 'y':
        text += count <= 2 ? Padded(year % 100, count) : Padded(year, count);
        break;
      case 'M':
        text += count <= 2 ? Padded(month, count) : (count == 3 ? culture.ShortMonths : culture.Months)[month - 1];
        break;
      case 'd':
        text += count <= 2 ? Padded(static_cast<unsigned>(date.day()), count)
                           : (count == 3 ? culture.ShortDays : culture.Days)[weekday];
        break;
      case 'H':
        text += Padded(hour, std::min(count, 2));
        break;
      case 'h':
        // Maps hours 0 and 12 to 12, and 13 to 1: (13 + 11) % 12 + 1 = 1.
        text += Padded((hour + 11) % 12 + 1, std::min(count, 2));
        break;
      case 'm':
        text += Padded(seconds / 60 % 60, std::min(count, 2));
        break;
      case 's':
        text += Padded(seconds % 60, std::min(count, 2));
        break;
      case 'f':
        // The fraction is padded to all seven digits before it is cut, so leading zeros survive
        // and nothing is rounded: 500,000 ticks become "0500000", and "fff" writes "050".
        text += Padded(ticks % Second, 7).substr(0, count);
        break;
      case 't':
        text += std::string_view(hour < 12 ? "AM" : "PM").substr(0, count);
        break;
      default:
        text += literal;
    }
  }
  return text;
}

bool TryParseDate(std::string_view text, std::string_view format, std::int64_t& ticks) {
  // Set again only after all checks have passed, so a failed parse leaves 0.
  ticks = 0;
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, fraction = 0;
  bool afternoon = false;
  for (auto& [letter, count, literal] : ReadPattern(format)) {
    if (letter == 0) {
      if (!text.starts_with(literal)) return false;
      text.remove_prefix(literal.size());
      continue;
    }
    if (letter == 't') {
      std::string_view half = text.substr(0, std::min(count, 2));
      afternoon = half.starts_with('P');
      // An empty rest of the text is a prefix of "AM" too, so it needs its own test.
      if (!std::string_view(afternoon ? "PM" : "AM").starts_with(half) || half.empty()) return false;
      text.remove_prefix(half.size());
      continue;
    }
    // A single letter accepts one or two digits, except y and f, which take one; a longer run
    // needs exactly its count. So "d" reads both "7" and "12", while "dd" refuses "7".
    int most = letter == 'y' || letter == 'f' ? count : 2, least = count == 1 ? 1 : most, length = 0, number = 0;
    if (count > (letter == 'f' ? 7 : letter == 'y' ? 4 : 2)) return false;  // names of months cannot be parsed
    for (; length < most && !text.empty() && text[0] >= '0' && text[0] <= '9'; ++length, text.remove_prefix(1)) {
      number = number * 10 + (text[0] - '0');
    }
    if (length < least) return false;
    switch (letter) {
      case 'y':
        year = count <= 2 ? 2000 + number : number;
        break;
      case 'M':
        month = number;
        break;
      case 'd':
        day = number;
        break;
      case 'H':
      case 'h':
        hour = number;
        break;
      case 'm':
        minute = number;
        break;
      case 's':
        second = number;
        break;
      case 'f':
        // Scales the digits to ticks: "25" for "ff" is multiplied by ten five times and gives
        // 2,500,000, a quarter of a second.
        for (fraction = number; length < 7; ++length) fraction *= 10;
    }
  }
  if (format.find('h') != format.npos) {  // 12 AM is midnight, 12 PM noon
    if (hour < 1 || hour > 12) return false;
    hour = hour % 12 + (afternoon ? 12 : 0);
  }
  std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
  // Text left over after the last piece is an error, and date.ok() refuses days that the month
  // lacks, such as 30 February.
  if (!text.empty() || !date.ok() || year < 1 || hour > 23 || minute > 59 || second > 59) return false;
  std::int64_t days = std::chrono::sys_days(date).time_since_epoch().count() + DaysTo1970;
  ticks = days * Day + (hour * 3600 + minute * 60 + second) * Second + fraction;
  return true;
}

}  // namespace platform
