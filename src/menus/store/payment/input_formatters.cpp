/*
 * Decides for each typed character which text takes its place in an input, where an empty text
 * removes the character.
 */
#include "menus/store/payment/input_formatters.h"

#include <algorithm>

#include "menus/store/payment/phone_number_input.h"

namespace game {

std::string CardNumberFormatter::FormatChar(char32_t character, int position) const {
  if (character < '0' || character > '9') return "";
  // The position counts from zero, so in "12345" the 5 has position 4 and becomes " 5", which
  // gives "1234 5".
  return (std::ranges::count(GroupStarts, position) > 0 ? Separator : "") + platform::ToText(character);
}

// Removes all characters except digits first, because positions only count digits.
std::string CardNumberFormatter::Prepare(const std::string& text) { return PhoneNumberInput::Digits(Strip(text)); }

std::string DigitsOnlyFilter::MapChar(char32_t character, int) {
  return character >= '0' && character <= '9' ? platform::ToText(character) : "";
}

std::string UpperCaseCharFilter::FormatChar(char32_t character) {
  static const TextPattern allowed(CharFilterPattern);
  // The pattern has no anchors, which is enough because the text is a single character. Accented
  // letters pass too, since \p{L} matches letters of any script.
  const std::string text = platform::ToText(character);
  return allowed.IsMatch(text) ? ToUpper(text) : "";
}

}  // namespace game
