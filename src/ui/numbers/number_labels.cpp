/*
 * Turns numbers into label text. The labels keep no copy of the number, so the shown text is all
 * that remains of it, and IntFromText gets its value by parsing such text again.
 */
#include "ui/numbers/number_labels.h"

#include "platform/ui/text.h"

namespace game {

void LocalizedCountLabel::SetCount(std::int64_t count) { Text->SetContent(FormatText(FormatKey.Text(), count)); }

void PrefixedNumberLabel::Show(std::int64_t number) { Text->SetContent(Write(number)); }

std::int32_t IntFromText::Value() const { return ParseInt32(Text->Content()); }

std::string DecimalText(std::int64_t value) { return FormatNumber(value, {}, Culture::Current()); }

void NumberLabel::SetValue(std::int32_t value) { Text->SetContent(DecimalText(value)); }

void ValueLabel::SetValue(std::int64_t value) { Text->SetContent(DecimalText(value)); }

}  // namespace game
