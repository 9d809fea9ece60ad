/*
 * Works on UTF-8 bytes while positions count UTF-16 units, so a position is found by walking the
 * text from its start. NextCharacter decodes one character and moves the view on; From repeats
 * this up to an index, and TextAt, TextCut and TextFind build on that walk. Letter case is changed
 * byte by byte for ASCII and through ICU otherwise. Numbers are read by ParseNumber, whose three
 * outcomes become a bool in the TryParse and Read functions and an exception in the Parse
 * functions.
 */
#include "platform/core/text.h"

#include <unicode/locid.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace platform {
namespace {

int Units(char32_t character) { return character > 0xFFFF ? 2 : 1; }

/// Returns the text from the character that contains the unit `index`, and moves `index` to the character's first unit.
std::string_view From(std::string_view text, int& index) {
  // In the text a, U+1F600, b the characters start at units 0, 1 and 3. Index 2 stops the walk at
  // the pair and becomes 1. A negative index becomes 0, and one past the end becomes the length,
  // with an empty rest.
  int position = 0;
  while (position < index && !text.empty()) {
    std::string_view rest = text;
    int end = position + Units(NextCharacter(rest));
    if (end > index) break;
    position = end;
    text = rest;
  }
  index = position;
  return text;
}

[[noreturn]] void ThrowOutside(std::int64_t start, std::string_view text) {
  throw ArgumentRangeError("position " + std::to_string(start) + " is outside a text of length " +
                           std::to_string(TextLength(text)));
}

/// Works like `From`, but throws for an index outside of the text.
std::string_view FromInside(std::string_view text, int& index) {
  const int start = index;
  std::string_view rest = From(text, index);
  // An index equal to the length is allowed and gives an empty rest. For a larger one the rest is
  // empty too, but From has pulled it back to the length, so it differs from `start`.
  if (start < 0 || (rest.empty() && index != start)) ThrowOutside(start, text);
  return rest;
}

bool IsAscii(std::string_view text) {
  return std::all_of(text.begin(), text.end(), [](char c) { return static_cast<signed char>(c) >= 0; });
}

/// Whether a language has its own rules for upper and lower case, even for ASCII letters: a Turkish i keeps its dot.
bool HasOwnLetters(const Culture& culture) {
  return culture.Language == "tr" || culture.Language == "az" || culture.Language == "lt";
}

std::string WithLetters(std::string_view text, const Culture& culture, int (*simple)(int),
                        icu::UnicodeString& (icu::UnicodeString::*change)(const icu::Locale&)) {
  std::string result;
  if (IsAscii(text) && !HasOwnLetters(culture)) {
    for (char c : text) result += static_cast<char>(simple(c));
    return result;
  }
  auto letters = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<int>(text.size())));
  (letters.*change)(icu::Locale(culture.Language.c_str()));
  return letters.toUTF8String(result);
}

enum class Parsed { Well, Badly, TooLarge };

std::string_view TrimBlanks(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n\f\v";
  // For text that is all blanks, `start` becomes the size and npos + 1 wraps to 0. The count is
  // then meaningless, but substr from the end is empty whatever the count.
  std::size_t start = std::min(text.find_first_not_of(blanks), text.size());
  return text.substr(start, text.find_last_not_of(blanks) + 1 - start);
}

/// Whether a number that fits no floating-point type is too small, not too large.
bool IsTiny(std::string_view number) {
  // from_chars reports both ends of the range with the same error. An exponent decides by its
  // sign, as in 1e-999; without one, the number is tiny if it has only zeros before the point.
  std::size_t e = std::min(number.find_first_of("eE"), number.size());
  if (e + 1 < number.size()) return number[e + 1] == '-';
  return number.substr(0, number.find('.')).find_first_of("123456789") == number.npos;
}

template <class T>
Parsed ParseNumber(std::string_view text, T& value) {
  // Clearing first makes a failure leave 0, and also gives 0 for a number too small for its type.
  value = {};
  text = TrimBlanks(text);
  // from_chars takes a minus but no plus. Without the second test, "+-5" would read as -5.
  if (text.starts_with('+')) {
    text.remove_prefix(1);
    if (text.starts_with('-')) return Parsed::Badly;
  }
  T read{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
  // Comes before the range test, since from_chars runs over all digits even when they overflow:
  // "99999999999x" is bad text, not a large number.
  if (error == std::errc::invalid_argument || end != text.data() + text.size()) return Parsed::Badly;
  if (error == std::errc::result_out_of_range) {
    return std::is_floating_point_v<T> && IsTiny(text) ? Parsed::Well : Parsed::TooLarge;
  }
  value = read;
  return Parsed::Well;
}

template <class T>
T ParseOrThrow(std::string_view text) {
  T value;
  Parsed result = ParseNumber(text, value);
  if (result == Parsed::Well) return value;
  std::string shown = "'" + std::string(text.substr(0, 40)) + "'";
  if (result == Parsed::TooLarge) throw OverflowError(shown + " is too large");
  throw FormatError(shown + " is not a number");
}

template <class T>
bool ReadInto(std::string_view text, T& value) {
  // Reads into a local because ParseNumber clears its target, and here a failure must leave the
  // caller's value alone.
  T read;
  if (ParseNumber(text, read) != Parsed::Well) return false;
  value = read;
  return true;
}

}  // namespace

char32_t NextCharacter(std::string_view& text) {
  int length = 0;
  UChar32 character;
  // `text` must not be empty, because U8_NEXT reads the first byte unchecked. Four bytes hold the
  // longest UTF-8 character and keep the size within an int.
  U8_NEXT(text.data(), length, static_cast<int>(std::min<std::size_t>(text.size(), 4)), character);
  // U8_NEXT can step over several bytes of a broken character. Going on after just one turns the
  // bytes E2 82 61 into two U+FFFD and an a.
  if (character < 0) character = 0xFFFD, length = 1;
  text.remove_prefix(length);
  return character;
}

int TextLength(std::string_view text) {
  int length = 0;
  while (!text.empty()) length += Units(NextCharacter(text));
  return length;
}

char32_t TextAt(std::string_view text, int index) {
  int start = index;
  std::string_view rest = From(text, start);
  if (index < 0 || rest.empty()) ThrowIndexError(index, TextLength(text));
  return NextCharacter(rest);
}

std::string TextCut(std::string_view text, int start) { return std::string(FromInside(text, start)); }

std::string TextCut(std::string_view text, int start, int count) {
  int position = start;
  std::string_view rest = FromInside(text, position), tail = rest;
  if (count < 0) throw ArgumentRangeError("a text cannot have the length " + std::to_string(count));
  // Without this exit, a start inside a pair would leave one unit to cover and return the whole
  // character.
  if (count == 0) return {};
  // Counts from the character's first unit, so the part before `start` is added back. With U+1F600
  // at units 1 and 2, start 2 and count 2 give 2 + 2 - 1 = 3 units: the pair and the next
  // character. A pair cut by the end is kept whole, as `left` may drop below 0.
  for (std::int64_t left = std::int64_t{count} + start - position; left > 0; left -= Units(NextCharacter(tail))) {
    if (tail.empty()) ThrowOutside(std::int64_t{start} + count, text);
  }
  return std::string(rest.substr(0, rest.size() - tail.size()));
}

int TextFind(std::string_view text, std::string_view part, int start) {
  std::string_view rest = FromInside(text, start);
  // The search gives a byte offset, which is then turned into units: in U+1F600, a, b the b is
  // found at byte 5 and gives 3. An empty `part` gives the start itself.
  std::size_t found = rest.find(part);
  return found == rest.npos ? -1 : start + TextLength(rest.substr(0, found));
}

std::string ToUpper(std::string_view text, const Culture& culture) {
  return WithLetters(
      text, culture, [](int c) { return c >= 'a' && c <= 'z' ? c - 32 : c; }, &icu::UnicodeString::toUpper);
}

std::string ToLower(std::string_view text, const Culture& culture) {
  return WithLetters(
      text, culture, [](int c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; }, &icu::UnicodeString::toLower);
}

bool IsSpace(char32_t character) { return u_isUWhiteSpace(static_cast<UChar32>(character)); }

std::string Trim(std::string_view text) {
  // `start` runs from the first character that is no space, `end` is what follows the last such
  // character so far. For " a b " they become "a b " and " ", and the difference in size leaves "a
  // b".
  std::string_view rest = text, start = text, end;
  bool begun = false;
  while (!rest.empty()) {
    std::string_view here = rest;
    if (IsSpace(NextCharacter(rest))) continue;
    if (!begun) start = here, begun = true;
    end = rest;
  }
  return begun ? std::string(start.substr(0, start.size() - end.size())) : std::string();
}

std::string ReplaceAll(std::string_view text, std::string_view part, std::string_view with) {
  if (part.empty()) throw ArgumentError("an empty text cannot be replaced");
  std::string result;
  // Goes on behind each match in the source, so inserted text is not searched again: aa to b turns
  // aaa into ba.
  for (std::size_t found; (found = text.find(part)) != text.npos; text.remove_prefix(found + part.size())) {
    result.append(text.substr(0, found)).append(with);
  }
  return result.append(text);
}

bool StartsWith(std::string_view text, std::string_view start) { return text.starts_with(start); }

bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
  auto next = [](std::string_view& text) {
    return u_foldCase(static_cast<UChar32>(NextCharacter(text)), U_FOLD_CASE_DEFAULT);
  };
  while (!a.empty() && !b.empty()) {
    // Folds one character to one, so ß does not equal ss. Equal texts can differ in bytes, as the
    // Kelvin sign and k do, so sizes cannot be compared up front.
    if (next(a) != next(b)) return false;
  }
  return a.empty() && b.empty();
}

int CompareOrdinal(std::string_view a, std::string_view b) {
  // UTF-16 writes characters beyond U+FFFF with units from D800, so they sort before U+E000.
  auto first = [](char32_t c) { return c > 0xFFFF ? 0xD7C0 + (c >> 10) : c; };
  while (!a.empty() && !b.empty()) {
    char32_t x = NextCharacter(a), y = NextCharacter(b);
    if (x != y) return (first(x) != first(y) ? first(x) < first(y) : x < y) ? -1 : 1;
  }
  return static_cast<int>(!a.empty()) - static_cast<int>(!b.empty());
}

std::string ToText(char32_t character) {
  std::string text;
  icu::UnicodeString(static_cast<UChar32>(character)).toUTF8String(text);
  return text;
}

bool TryParseInt32(std::string_view text, std::int32_t& value) { return ParseNumber(text, value) == Parsed::Well; }
bool TryParseInt64(std::string_view text, std::int64_t& value) { return ParseNumber(text, value) == Parsed::Well; }
bool TryParseFloat(std::string_view text, float& value) { return ParseNumber(text, value) == Parsed::Well; }
bool TryParseDouble(std::string_view text, double& value) { return ParseNumber(text, value) == Parsed::Well; }
bool TryParseBool(std::string_view text, bool& value) {
  text = TrimBlanks(text);
  value = EqualsIgnoreCase(text, "true");
  return value || EqualsIgnoreCase(text, "false");
}
std::int32_t ParseInt32(std::string_view text) { return ParseOrThrow<std::int32_t>(text); }
std::int64_t ParseInt64(std::string_view text) { return ParseOrThrow<std::int64_t>(text); }
float ParseFloat(std::string_view text) { return ParseOrThrow<float>(text); }
double ParseDouble(std::string_view text) { return ParseOrThrow<double>(text); }
bool ParseBool(std::string_view text) {
  bool value;
  if (!TryParseBool(text, value))
    throw FormatError("'" + std::string(text.substr(0, 40)) + "' is neither True nor False");
  return value;
}

namespace fields {

std::string Write(bool value) { return value ? "True" : "False"; }
std::string Write(std::int64_t value) { return FormatNumber(value); }
std::string Write(std::uint64_t value) { return FormatNumber(value); }
std::string Write(float value) { return FormatNumber(value); }
std::string Write(double value) { return FormatNumber(value); }

bool Read(std::string_view text, bool& value) {
  // TryParseBool writes its target even on failure, so the caller's value is set only after
  // success.
  bool read;
  if (!TryParseBool(text, read)) return false;
  value = read;
  return true;
}
bool Read(std::string_view text, std::int64_t& value) { return ReadInto(text, value); }
bool Read(std::string_view text, std::uint64_t& value) { return ReadInto(text, value); }
bool Read(std::string_view text, float& value) { return ReadInto(text, value); }
bool Read(std::string_view text, double& value) { return ReadInto(text, value); }

}  // namespace fields
}  // namespace platform
