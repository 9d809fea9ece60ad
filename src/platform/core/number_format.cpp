/*
 * Turns numbers into text and fills in the placeholders of text templates. Apart from hexadecimal
 * output, a finite number becomes a Decimal, whose digits are rounded and cut as characters, so no
 * binary rounding errors show up. Format treats a letter with up to two digits as a standard
 * format, and anything else as a picture that ReadPicture splits into marks and Draw fills in. The
 * culture supplies the separators. FormatTextWith finds the placeholders and asks each argument
 * for its own text.
 */
#include <algorithm>
#include <charconv>
#include <cmath>

#include "platform/core/text.h"

namespace platform {
namespace {

/// A number in decimal: 0.DIGITS · 10^Point. Zero has no digits.
struct Decimal {
  bool Negative = false;
  std::string Digits;
  int Point = 0;

  explicit Decimal(std::uint64_t value, bool negative) : Negative(negative) {
    Digits = value == 0 ? "" : std::to_string(value);
    // Counted before Strip shortens the digits: 1200 has Point 4 and keeps the digits 12.
    Point = static_cast<int>(Digits.size());
    Strip();
  }
  template <class Float>
  explicit Decimal(Float value) : Negative(std::signbit(value)) {
    char buffer[64];  // "1.2345e-07": the shortest text that reads back as the same number
    auto end = std::to_chars(buffer, buffer + sizeof buffer, std::fabs(value), std::chars_format::scientific).ptr;
    std::string_view text(buffer, end - buffer);
    std::size_t e = text.find('e');
    const char* exponent = text.data() + e + 1;
    // from_chars accepts a minus sign but no plus sign, so a plus is skipped.
    std::from_chars(exponent + (*exponent == '+'), end, Point);
    // The text has one digit before its point, a Decimal has none: 1.2345e-07 is 0.12345 · 10^-6.
    ++Point;
    for (char c : text.substr(0, e)) {
      if (c != '.') Digits += c;
    }
    Strip();
  }

  bool IsZero() const { return Digits.empty(); }

  /// Rounds halves away from zero.
  void Round(int decimals) {
    // Number of leading digits that stay. It is negative if even the first digit lies beyond the
    // place after the last one kept: 0.05 without decimals has Point -1 and becomes zero.
    int keep = Point + decimals;
    if (keep >= static_cast<int>(Digits.size())) return;
    bool up = keep >= 0 && Digits[keep] >= '5';
    Digits.resize(std::max(keep, 0));
    while (up && !Digits.empty() && Digits.back() == '9') Digits.pop_back();
    // Nines at the end have been dropped, since the carry turns them into zeros, which are not
    // stored. If no digit is left, the carry needs a new place: 0.995 with two decimals goes from
    // the digits 99 to 1, and Point from 0 to 1, which is 1.00.
    if (up && Digits.empty()) {
      Digits = "1";
      ++Point;
    } else if (up) {
      ++Digits.back();
    }
    Strip();
  }

  std::string Whole() const {  // empty for numbers below 1
    std::string text = Point > 0 ? Digits.substr(0, Point) : "";
    // Brings back the zeros that Strip removed: the digits 12 with Point 4 give 1200.
    return text.append(std::max(Point, 0) - text.size(), '0');
  }
  std::string Fraction() const {
    if (IsZero() || Point >= static_cast<int>(Digits.size())) return {};
    // A negative Point stands for zeros after the separator: the digit 5 with Point -1 gives 05,
    // as in 0.05.
    return std::string(std::max(-Point, 0), '0') + Digits.substr(std::max(Point, 0));
  }

 private:
  // Each change of the digits ends here, so that a number has one form: no zeros at the end, and
  // zero without digits, Point or sign. Thus -0.001 rounded to two decimals is written without a
  // minus.
  void Strip() {
    Digits.resize(Digits.find_last_not_of('0') + 1);
    if (Digits.empty()) Point = 0, Negative = false;
  }
};

std::string WithGroups(std::string whole, const Culture& culture) {
  // Goes from right to left, so that an insertion does not shift the places still to come: 1234567
  // gets separators at 4 and then at 1.
  for (int i = static_cast<int>(whole.size()) - 3; i > 0; i -= 3) whole.insert(i, culture.Group);
  return whole;
}

std::string ZeroFilled(std::string digits, int least) {
  if (static_cast<int>(digits.size()) < least) digits.insert(0, least - digits.size(), '0');
  return digits;
}

std::string Signed(const Decimal& number, std::string text) { return (number.Negative ? "-" : "") + text; }

std::string Fixed(Decimal number, int decimals, bool groups, const Culture& culture) {
  // Has to come first: it leaves at most `decimals` digits in the fraction, so the number of zeros
  // appended below cannot be negative.
  number.Round(decimals);
  std::string text = number.Whole(), fraction = number.Fraction();
  if (text.empty()) text = "0";
  if (groups) text = WithGroups(text, culture);
  if (decimals > 0) text += culture.Decimal + fraction.append(decimals - fraction.size(), '0');
  return Signed(number, text);
}

// With negative `decimals` the digits are written as they are. Otherwise the caller must have
// rounded the number, because resize cuts digits off without rounding.
std::string Scientific(const Decimal& number, int decimals, int exponentDigits, char letter, const Culture& culture) {
  std::string digits = number.IsZero() ? "0" : number.Digits;
  int exponent = number.IsZero() ? 0 : number.Point - 1;
  std::string text = digits.substr(0, 1), fraction = digits.substr(1);
  if (decimals >= 0) fraction.resize(decimals, '0');
  if (!fraction.empty()) text += culture.Decimal + fraction;
  std::string power = ZeroFilled(std::to_string(std::abs(exponent)), exponentDigits);
  return Signed(number, text + letter + (exponent < 0 ? '-' : '+') + power);
}

std::string Shortest(const Decimal& number, char letter, const Culture& culture) {
  // Written out for Point -4 to 15: 0.00001 stays as it is and 0.000001 becomes 1E-06, while 10^15
  // has 16 digits and becomes 1E+15.
  if (!number.IsZero() && (number.Point > 15 || number.Point < -4)) return Scientific(number, -1, 2, letter, culture);
  std::string whole = number.Whole(), fraction = number.Fraction();
  return Signed(number, (whole.empty() ? "0" : whole) + (fraction.empty() ? "" : culture.Decimal + fraction));
}

/// One character of a custom format, or a piece of literal text.
struct Mark {
  char Kind;  // '0' '#' '.' ',' '%' or 't' for text
  std::string Text = {};
};

/// Returns the sections of "0.0;-0.0;none", separated by semicolons outside of quotes.
std::vector<std::vector<Mark>> ReadPicture(std::string_view picture) {
  std::vector<std::vector<Mark>> sections(1);
  for (std::size_t i = 0; i < picture.size(); ++i) {
    char c = picture[i];
    if (c == ';') {
      sections.emplace_back();
    } else if (c == '\'' || c == '"') {
      // A quote that is not closed takes the rest of the picture. Empty quotes still add a mark,
      // so a section made of them does not count as empty.
      std::size_t end = std::min(picture.find(c, i + 1), picture.size());
      sections.back().push_back({'t', std::string(picture.substr(i + 1, end - i - 1))});
      i = end;
    } else if (c == '\\' && i + 1 < picture.size()) {
      sections.back().push_back({'t', std::string(1, picture[++i])});
    } else if (std::string_view("0#.,%").find(c) != std::string_view::npos) {
      sections.back().push_back({c});
    } else {
      sections.back().push_back({'t', std::string(1, c)});
    }
  }
  return sections;
}

/// Writes `number` with a custom format, and leaves it rounded to the digits shown.
std::string Draw(Decimal& number, const std::vector<Mark>& marks, bool withSign, const Culture& culture) {
  auto isDigit = [](const Mark& mark) { return mark.Kind == '0' || mark.Kind == '#'; };
  auto point = std::find_if(marks.begin(), marks.end(), [](const Mark& mark) { return mark.Kind == '.'; });
  int wholePlaces = static_cast<int>(std::count_if(marks.begin(), point, isDigit));
  int decimals = static_cast<int>(std::count_if(point, marks.end(), isDigit));
  bool groups = false;
  int places = 0;
  for (auto mark = marks.begin(); mark != point; ++mark) {
    // A comma before the first digit place has no effect. Several behind the last one add up:
    // "0,," writes 1234567 as 1.
    places += isDigit(*mark);
    if (mark->Kind != ',' || places == 0) continue;
    if (places < wholePlaces)
      groups = true;  // "#,##0": a comma between digits groups them
    else if (!number.IsZero())
      number.Point -= 3;  // "0,": a comma after the last digit divides by 1000
  }
  for (auto& mark : marks) {
    // Zero has to keep Point 0, because Whole would write a 0 for each step of Point.
    if (mark.Kind == '%' && !number.IsZero()) number.Point += 2;
  }
  // Rounds after the scaling: 0.1234 with "0.0%" is 12.34 by now and becomes 12.3.
  number.Round(decimals);

  std::string whole = number.Whole(), fraction = number.Fraction(), text;
  if (number.Negative && withSign) text = "-";
  // From the first 0 on, a # counts like a 0: "0#" writes 5 as 05.
  auto firstZero = std::find_if(marks.begin(), point, [](const Mark& mark) { return mark.Kind == '0'; });
  // Number of digits that are always shown.
  auto least = static_cast<std::size_t>(std::count_if(firstZero, point, isDigit));
  if (whole.size() < least) whole.insert(0, least - whole.size(), '0');
  // The same from the other end: decimals up to the last 0 are required, so "0.0#" writes 2 as
  // 2.0. Without a 0 the search stops at the point, and none is required.
  auto lastZero = std::find_if(marks.rbegin(), std::make_reverse_iterator(point),
                               [](const Mark& mark) { return mark.Kind == '0'; });
  auto leastDecimals = static_cast<std::size_t>(std::count_if(point, lastZero.base(), isDigit));
  if (fraction.size() < leastDecimals) fraction.resize(leastDecimals, '0');

  int left = wholePlaces;  // remaining places for whole digits
  std::size_t written = 0;
  for (auto mark = marks.begin(); mark != marks.end(); ++mark) {
    if (mark->Kind == 't') {
      text += mark->Text;
    } else if (mark->Kind == '%') {
      text += '%';
    } else if (mark == point) {
      if (wholePlaces == 0) text += whole;  // a format such as ".0" has no place for whole digits
      // Without decimals the separator goes too: "0.##" writes 3 as 3.
      if (!fraction.empty()) text += culture.Decimal;
      written = 0;
    } else if (isDigit(*mark) && mark > point) {
      if (written < fraction.size()) text += fraction[written++];
    } else if (isDigit(*mark)) {
      --left;  // the first place also gets the digits that have no place
      // Writes digits until no more are left than places. 12345 with "#-##" puts 123 at the first
      // place, then 4 and 5, which gives 123-45. If there are fewer digits than places, the first
      // places stay empty.
      while (whole.size() - written > static_cast<std::size_t>(left)) {
        text += whole[written++];
        std::size_t behind = whole.size() - written;
        if (groups && behind > 0 && behind % 3 == 0) text += culture.Group;
      }
    }
  }
  return text;
}

std::string WithPicture(const Decimal& number, std::string_view picture, const Culture& culture) {
  auto sections = ReadPicture(picture);
  auto has = [&](std::size_t i) { return sections.size() > i && !sections[i].empty(); };
  // Zero uses the third section and a negative number the second. One that is absent or empty
  // falls back to the first.
  std::size_t section = number.IsZero() ? (has(2) ? 2 : 0) : number.Negative && has(1) ? 1 : 0;
  Decimal shown = number;
  // The section for negative numbers brings its own sign, so a minus is added just for the first
  // section.
  std::string text = Draw(shown, sections[section], section == 0, culture);
  // A number that rounds to zero is drawn again as zero: -0.001 with "0.0;-0.0;none" gives "none".
  if (shown.IsZero() && !number.IsZero()) return Draw(shown, sections[has(2) ? 2 : 0], false, culture);
  return text;
}

std::string Format(Decimal number, bool isWhole, std::string_view format, const Culture& culture) {
  if (format.empty()) format = isWhole ? "D" : "G";
  int digits = -1;
  // "F10" is a standard format, but "F100" is too long and is read as a picture.
  bool standard = std::isalpha(static_cast<unsigned char>(format[0])) && format.size() <= 3 &&
                  std::all_of(format.begin() + 1, format.end(), [](char c) { return c >= '0' && c <= '9'; });
  if (!standard) return WithPicture(number, format, culture);
  // Leaves `digits` at -1 if the letter stands alone.
  std::from_chars(format.data() + 1, format.data() + format.size(), digits);
  int decimals = digits < 0 ? 2 : digits;
  switch (format[0] | 0x20) {  // the letter in lower case
    case 'd':
      if (!isWhole) break;
      return Signed(number, ZeroFilled(number.Whole(), std::max(digits, 1)));
    case 'f':
      return Fixed(number, decimals, false, culture);
    case 'n':
      return Fixed(number, decimals, true, culture);
    case 'p':
      // Multiplies by 100 without arithmetic: 0.1234 with "P1" gives "12.3 %".
      if (!number.IsZero()) number.Point += 2;
      return Fixed(number, decimals, true, culture) + " %";
    case 'e':
      if (digits < 0) digits = 6;
      // Round counts places from the decimal point. Subtracting Point makes it count significant
      // digits: 1234.5 with "E2" keeps three and gives 1.23E+003.
      number.Round(digits + 1 - number.Point);
      return Scientific(number, digits, 3, format[0], culture);
    case 'g':
      if (digits > 0) number.Round(digits - number.Point);
      return Shortest(number, format[0] == 'G' ? 'E' : 'e', culture);
  }
  throw FormatError("'" + std::string(format) + "' is not a format for this number");
}

template <class Float>
std::string FormatFloat(Float value, std::string_view format, const Culture& culture) {
  // NaN and infinity have no digits or exponent for Decimal to read, so they are answered here,
  // whatever the format.
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
  return Format(Decimal(value), false, format, culture);
}

}  // namespace

std::string FormatNumber(std::int64_t value, std::string_view format, const Culture& culture) {
  // Hexadecimal shows the bits, so -1 gives sixteen times f.
  if (format.starts_with('x') || format.starts_with('X'))
    return FormatNumber(static_cast<std::uint64_t>(value), format, culture);
  auto size = static_cast<std::uint64_t>(value);
  // Subtracting as unsigned also works for the smallest int64, whose positive counterpart does not
  // fit into int64.
  return Format(Decimal(value < 0 ? 0 - size : size, value < 0), true, format, culture);
}

std::string FormatNumber(std::uint64_t value, std::string_view format, const Culture& culture) {
  if (!format.starts_with('x') && !format.starts_with('X')) return Format(Decimal(value, false), true, format, culture);
  char buffer[16];
  std::string text(buffer, std::to_chars(buffer, buffer + sizeof buffer, value, 16).ptr);
  std::int32_t digits = 0;
  // Allows at most two characters after the letter. The test for a negative number refuses a
  // format such as "x-1".
  if (format.size() > 3 || (format.size() > 1 && !TryParseInt32(format.substr(1), digits)) || digits < 0) {
    throw FormatError("'" + std::string(format) + "' is not a format for this number");
  }
  text = ZeroFilled(text, digits);
  return format[0] == 'X' ? ToUpper(text) : text;
}

std::string FormatNumber(float value, std::string_view format, const Culture& culture) {
  return FormatFloat(value, format, culture);
}

std::string FormatNumber(double value, std::string_view format, const Culture& culture) {
  return FormatFloat(value, format, culture);
}

std::string FormatTextWith(const Culture& culture, std::string_view text, std::span<const TextArgument> arguments) {
  auto fail = [&](std::string_view what) {
    throw FormatError(std::string(what) + " in the template '" + std::string(text.substr(0, 100)) + "'");
  };
  std::string result;
  for (std::size_t i = 0; i < text.size(); ++i) {
    char c = text[i];
    if (c != '{' && c != '}') {
      result += c;
    } else if (i + 1 < text.size() && text[i + 1] == c) {
      result += text[++i];
    } else if (c == '}') {
      fail("a single brace");
    } else {
      std::size_t end = text.find('}', i);
      if (end == text.npos) fail("a brace that is not closed");
      std::string_view place = text.substr(i + 1, end - i - 1), format, width;
      // Looks for the colon first, so that the comma in "{0:#,##0}" belongs to the format and does
      // not start a width.
      if (std::size_t colon = place.find(':'); colon != place.npos) {
        format = place.substr(colon + 1);
        place = place.substr(0, colon);
      }
      if (std::size_t comma = place.find(','); comma != place.npos) {
        width = place.substr(comma + 1);
        place = place.substr(0, comma);
      }
      std::int32_t index = 0, columns = 0;
      if (!TryParseInt32(place, index) || index < 0) fail("a placeholder without a number");
      if (!width.empty() && (!TryParseInt32(width, columns) || columns < -1000 || columns > 1000))
        fail("an invalid width");
      if (static_cast<std::size_t>(index) >= arguments.size()) fail("no argument " + std::to_string(index));
      std::string piece = arguments[index].Text(format, culture);
      // A positive width fills up on the left, a negative one on the right. Longer text is not
      // cut.
      if (int missing = std::abs(columns) - TextLength(piece); missing > 0) {
        piece.insert(columns > 0 ? 0 : piece.size(), missing, ' ');
      }
      result += piece;
      // Goes on behind the placeholder, so braces within the argument's text are not read as
      // placeholders.
      i = end;
    }
  }
  return result;
}

}  // namespace platform
