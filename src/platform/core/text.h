#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "platform/core/culture.h"
#include "platform/core/fields.h"

namespace platform {

// Characters. Positions and lengths count UTF-16 units. A position inside a pair stands for the whole character.

/// Cuts off the first character and returns it. Each invalid byte gives U+FFFD.
char32_t NextCharacter(std::string_view& text);
int TextLength(std::string_view text);
char32_t TextAt(std::string_view text, int index);  // throws IndexError
// Returns the text from `start` on. Both overloads throw ArgumentRangeError for a position outside of the text.
std::string TextCut(std::string_view text, int start);
std::string TextCut(std::string_view text, int start, int count);
int TextFind(std::string_view text, std::string_view part, int start = 0);  // -1 if `part` does not occur

std::string ToUpper(std::string_view text, const Culture& culture = Culture::Invariant());
std::string ToLower(std::string_view text, const Culture& culture = Culture::Invariant());
std::string Trim(std::string_view text);
std::string ReplaceAll(std::string_view text, std::string_view part, std::string_view with);
bool StartsWith(std::string_view text, std::string_view start);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);
int CompareOrdinal(std::string_view a, std::string_view b);  // returns -1, 0 or 1; compares UTF-16 units
bool IsSpace(char32_t character);

// Numbers and dates

/// Formats: "" for the shortest text, "D3" "F2" "N0" "P1" "E2" "X4", or a custom one: "0.00", "#,##0.#", "+0;-0;none".
std::string FormatNumber(std::int64_t value, std::string_view format = {},
                         const Culture& culture = Culture::Invariant());
std::string FormatNumber(std::uint64_t value, std::string_view format = {},
                         const Culture& culture = Culture::Invariant());
std::string FormatNumber(float value, std::string_view format = {}, const Culture& culture = Culture::Invariant());
std::string FormatNumber(double value, std::string_view format = {}, const Culture& culture = Culture::Invariant());
template <class T>
  requires std::is_integral_v<T>
std::string FormatNumber(T value, std::string_view format = {}, const Culture& culture = Culture::Invariant()) {
  if (format.starts_with('x') || format.starts_with('X')) {  // hexadecimal numbers have as many digits as the type
    return FormatNumber(static_cast<std::uint64_t>(static_cast<std::make_unsigned_t<T>>(value)), format, culture);
  }
  return FormatNumber(static_cast<fields::Wide<T>>(value), format, culture);
}

/// Writes a date. `ticks` count 100 ns from the start of year 1. Formats: "yyyy-MM-dd HH:mm:ss.fff", also MMM MMMM ddd
/// dddd h tt yy and quoted text. "d" is the culture's date, "t" its time, "" both.
std::string FormatDate(std::int64_t ticks, std::string_view format, const Culture& culture = Culture::Invariant());
bool TryParseDate(std::string_view text, std::string_view format,
                  std::int64_t& ticks);  // accepts only text as FormatDate writes it

// Allow a sign, and spaces around the number. On failure, `value` is 0.
bool TryParseInt32(std::string_view text, std::int32_t& value);
bool TryParseInt64(std::string_view text, std::int64_t& value);
bool TryParseFloat(std::string_view text, float& value);
bool TryParseDouble(std::string_view text, double& value);
bool TryParseBool(std::string_view text, bool& value);
std::int32_t ParseInt32(std::string_view text);  // all Parse functions throw FormatError or OverflowError
std::int64_t ParseInt64(std::string_view text);
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);
bool ParseBool(std::string_view text);

// Anything as text

std::string ToText(char32_t character);
/// Writes null as nothing, bool as True or False, and floats as the shortest text that reads back as the same number.
/// Classes can provide ToText() or ToText(format); others show their name.
template <class T>
std::string ToText(const T& value, std::string_view format = {}, const Culture& culture = Culture::Invariant()) {
  if constexpr (std::is_same_v<T, std::nullptr_t>) {
    return {};
  } else if constexpr (std::is_same_v<T, bool>) {
    return fields::Write(value);
  } else if constexpr (std::is_same_v<T, char>) {
    return std::string(1, value);
  } else if constexpr (std::is_same_v<T, char32_t>) {
    return platform::ToText(value);
  } else if constexpr (std::is_arithmetic_v<T>) {
    return FormatNumber(value, format, culture);
  } else if constexpr (std::is_same_v<T, const char*> || std::is_same_v<T, char*>) {
    return value ? std::string(value) : std::string();
  } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
    return std::string(std::string_view(value));
  } else if constexpr (std::is_same_v<T, const ClassInfo*>) {
    return value ? std::string(value->Name) : std::string();
  } else if constexpr (requires { value.ToText(format, culture); }) {
    return value.ToText(format, culture);
  } else if constexpr (requires { value.ToText(format); }) {
    return format.empty() ? value.ToText() : value.ToText(format);
  } else if constexpr (requires { value.ToText(); }) {
    return value.ToText();
  } else if constexpr (std::is_enum_v<T>) {
    return KindFor<T>::Make().WriteText(&value);
  } else if constexpr (requires { static_cast<bool>(value), *value; }) {
    return value ? platform::ToText(*value, format, culture) : std::string();
  } else {
    return std::string(FindClass(typeid(value)).Name);
  }
}

/// One argument of FormatText. Valid only during the call.
class TextArgument {
 public:
  template <class T, class = std::enable_if_t<!std::is_same_v<T, TextArgument>>>
  TextArgument(const T& value)
      : value(&value), write([](const void* data, std::string_view format, const Culture& culture) {
          return platform::ToText(*static_cast<const T*>(data), format, culture);
        }) {}
  std::string Text(std::string_view format, const Culture& culture) const { return write(value, format, culture); }

 private:
  const void* value;
  std::string (*write)(const void*, std::string_view, const Culture&);
};

/// Replaces "{0}", "{1:0.0}" and "{2,8}" (at least 8 wide); "{{" and "}}" stand for braces. Throws FormatError for an
/// invalid template or a missing argument.
std::string FormatTextWith(const Culture& culture, std::string_view text, std::span<const TextArgument> arguments);
template <class... T>
std::string FormatText(const Culture& culture, std::string_view text, const T&... arguments) {
  return FormatTextWith(culture, text, std::initializer_list<TextArgument>{arguments...});
}
template <class... T>
std::string FormatText(std::string_view text, const T&... arguments) {
  return FormatTextWith(Culture::Invariant(), text, std::initializer_list<TextArgument>{arguments...});
}

}  // namespace platform
