/*
 * Selects the wording of a noun for a count. FormFor turns the count into a plural form by the
 * rule of the current language, and ParseForms turns a string of pairs into a map from form to
 * text. SelectText joins the two; a standard exception on the way is logged and the input string
 * is returned as it is.
 */
#include "ui/text/plural_forms.h"

#include "services/config/language_setting.h"

namespace game {
namespace {

bool IsTwoToFour(int digit) { return digit >= 2 && digit <= 4; }

// Gives one part more than there are separators, so there is at least one part and `pieces[0]`
// below exists even for an empty text. The parts are views into `text`, which must outlive them.
std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1)) {
    parts.push_back(text.substr(0, end));
  }
  parts.push_back(text);
  return parts;
}

}  // namespace

PluralForm PluralForms::FormFor(int count) {
  std::string language = LanguageSetting::Current();
  if (language == LanguageSetting::Russian || language == LanguageSetting::Ukrainian) return FirstLanguageRule(count);
  if (language == LanguageSetting::Polish) return ThirdLanguageRule(count);
  // The noun keeps one form after a number in these languages, so the count is not looked at.
  if (language == LanguageSetting::Turkish || language == LanguageSetting::Hungarian ||
      language == LanguageSetting::Chinese) {
    return PluralForm::Many;
  }
  return SecondLanguageRule(count);
}

PluralForm PluralForms::FirstLanguageRule(int count) {
  int digits = count % 100, digit = count % 10;
  // This test must come before the one on the last digit: 12 ends in 2 but takes Many, while 22
  // takes Few.
  if (digits >= 11 && digits <= 19) return PluralForm::Many;
  return digit == 1 ? PluralForm::One : IsTwoToFour(digit) ? PluralForm::Few : PluralForm::Many;
}

PluralForm PluralForms::SecondLanguageRule(int count) { return count == 1 ? PluralForm::One : PluralForm::Many; }

PluralForm PluralForms::ThirdLanguageRule(int count) {
  // One is for 1 itself, not for the last digit: 21 gives Many here, but One in FirstLanguageRule.
  if (count == 1) return PluralForm::One;
  int digits = count % 100;
  // For 22 the last digit is 2 and `digits` is 22, so the form is Few; for 112 `digits` is 12, so
  // it is Many.
  return IsTwoToFour(count % 10) && (digits < 12 || digits > 14) ? PluralForm::Few : PluralForm::Many;
}

OrderedMap<PluralForm, std::string> PluralForms::ParseForms(std::string_view forms) {
  OrderedMap<PluralForm, std::string> texts;
  // A space ends a pair, so the texts themselves cannot contain spaces.
  for (std::string_view part : Split(forms, ' ')) {
    auto pieces = Split(part, ':');
    auto form = ParseName<PluralForm>(pieces[0]);
    if (!form) throw ArgumentError(std::string(part) + " is not a plural form");
    texts.Add(*form, std::string(At(pieces, 1)));
  }
  return texts;
}

std::string PluralForms::SelectText(std::string_view forms, int count) {
  try {
    return ParseForms(forms).At(FormFor(count));
  } catch (const std::exception&) {
    Debug::LogError("Cannot read the plural forms: " + std::string(forms));
    return std::string(forms);
  }
}

}  // namespace game
