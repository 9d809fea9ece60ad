/*
 * Chooses the language of the game, saves it and sets the matching number format. Resolve takes
 * the first code that is not empty from the preferences, the configuration and the operating
 * system, and replaces it with English if there are no texts for it. Every result passes through
 * LanguageSetting::Set, which keeps the saved code and the current culture in step.
 */
#include "services/config/language_setting.h"

#include <algorithm>

#include "platform/machine/application.h"
#include "platform/machine/preferences.h"
#include "services/config/config_repository.h"

namespace game {
namespace {

constexpr std::string_view PreferenceKey = "Language";
constexpr std::string_view OldChinese = "cn";  // code that earlier versions saved

std::string_view CodeOfSystem() {
  switch (Application::SystemLanguage()) {
    case SystemLanguage::Chinese:
    case SystemLanguage::ChineseSimplified:
    case SystemLanguage::ChineseTraditional:
      return LanguageSetting::Chinese;
    case SystemLanguage::German:
      return LanguageSetting::German;
    case SystemLanguage::Hungarian:
      return LanguageSetting::Hungarian;
    case SystemLanguage::Italian:
      return LanguageSetting::Italian;
    case SystemLanguage::Polish:
      return LanguageSetting::Polish;
    case SystemLanguage::Portuguese:
      return LanguageSetting::Portuguese;
    case SystemLanguage::Russian:
      return LanguageSetting::Russian;
    case SystemLanguage::Spanish:
      return LanguageSetting::Spanish;
    case SystemLanguage::Turkish:
      return LanguageSetting::Turkish;
    case SystemLanguage::Ukrainian:
      return LanguageSetting::Ukrainian;
    default:
      return LanguageSetting::English;
  }
}

const Culture& CultureOf(std::string_view code) {
  // The code is empty if the preferences hold none or an unknown one.
  if (code.empty() || code == LanguageSetting::English || code == LanguageSetting::Chinese)
    return Culture::For("en-US");
  return Culture::For(code == LanguageSetting::Turkish  ? "tr-TR"
                      : code == LanguageSetting::Polish ? "pl-PL"
                                                        : "de-DE");  // the other languages use a decimal comma
}

}  // namespace

std::string LanguageSetting::Current() {
  std::string code = PlayerPrefs::GetString(PreferenceKey);
  // The old code is not in Codes, so it must be translated before the check below, which would
  // drop it.
  if (code == OldChinese) return std::string(Chinese);
  // Unknown codes are ignored, because the code becomes part of addresses.
  return std::ranges::count(Codes, code) ? code : std::string();
}

void LanguageSetting::Set(std::string_view code) {
  PlayerPrefs::SetString(PreferenceKey, code);
  // Reads the code back instead of using the argument, so an unknown code gets the English format.
  Culture::SetCurrent(CultureOf(Current()));
}

std::string LanguageSelector::Resolve() {
  Language = LanguageSetting::Current();
  if (Language.empty()) {
    Language = ConfigProvider->GetConfig(ConfigPaths::Language)->GetObjectOf<LanguageConfig>()->Default;
    if (Language.empty()) Language = std::string(CodeOfSystem());
  }
  // A language without texts would show the English texts with foreign capitals, numbers and plurals.
  const std::vector<std::string> offered = ConfigProvider->ListPaths("languages/*");
  // An empty list skips this check and keeps the language.
  if (!offered.empty() && !std::ranges::count(offered, "languages/" + Language))
    Language = std::string(LanguageSetting::English);
  // From now on the saved code comes first, so later calls no longer ask for the default or the
  // system language.
  LanguageSetting::Set(Language);
  return Language;
}

}  // namespace game
