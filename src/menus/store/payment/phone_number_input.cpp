/*
 * Regroups a phone number on every change of the text, moves the caret to match, and decides
 * whether the number can be used. The dialling codes in Prefixes control both the first group and
 * the validity.
 */
#include "menus/store/payment/phone_number_input.h"

#include <algorithm>

#include "menus/store/offers/offer_components.h"
#include "menus/store/store_dialog.h"

namespace game {

std::string PhoneNumberInput::Digits(std::string_view text) {
  static const TextPattern stripPattern("[^0-9]");
  return stripPattern.Replace(text, "");
}

// Separators do not count, and a known prefix alone is too short.
bool PhoneNumberInput::IsValid() const {
  static const TextPattern validPattern("^[0-9]{10,15}$");
  const std::string digits = Digits(Input()->Text());
  return std::ranges::any_of(Prefixes, [&](auto& prefix) { return digits.starts_with(prefix); }) &&
         validPattern.IsMatch(digits);
}

int PhoneNumberInput::CountSeparatorsBeforeCaret() const {
  return static_cast<int>(std::ranges::count(TextCut(Input()->Text(), 0, Input()->CaretPosition()), ' '));
}

void PhoneNumberInput::OnValueChanged(const std::string& text) {
  // SetText below can call this listener again. The inner call returns before ScopeExit exists, so
  // it does not clear the flag.
  if (std::exchange(updating, true)) return;
  ScopeExit done([this] { updating = false; });
  GetComponent<Animator>()->SetBool(ErrorBool, false);
  const int digitCaret = Input()->CaretPosition() - CountSeparatorsBeforeCaret();
  const std::string digits = Digits(text);
  const auto prefix =
      std::ranges::find_if(Prefixes, [&](auto& known) { return !known.empty() && digits.starts_with(known); });

  std::string grouped = prefix == Prefixes.end() ? "" : *prefix;
  std::size_t position = grouped.size();
  int caret = digitCaret;
  for (int size : GroupSizes) {
    if (position >= digits.size()) break;
    grouped += std::string(CardNumberSeparator) + digits.substr(position, size);
    // A separator at or before the caret moves it by one. "7 9991" with prefix "7" and the caret
    // at the end has digitCaret 5; two separators make it 7, the end of "7 999 1".
    if (static_cast<int>(position) <= digitCaret) ++caret;
    position += size;
  }
  // Digits beyond the groups follow without a separator.
  if (position < digits.size()) grouped += digits.substr(position);
  // When the player deletes backwards, the caret skips a separator. Otherwise the separator would always be added
  // again.
  if (Input()->CaretPosition() < caretBefore && grouped.substr(0, caret).ends_with(CardNumberSeparator)) --caret;
  Input()->SetText(grouped);
  Input()->SetCaretPosition(caret);
}

Routine PhoneNumberInput::PutCaretAtEnd() {
  co_await Seconds(0.1f);
  Input()->MoveTextEnd(false);
}

}  // namespace game
