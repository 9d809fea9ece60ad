#pragma once

#include "framework/injected.h"
#include "framework/needs/config.h"

namespace game {

/// The language of the game's texts, kept in the preferences.
struct LanguageSetting {
  static constexpr std::string_view English = "en", Chinese = "zh", German = "de", Hungarian = "hu", Italian = "it",
                                    Polish = "pl", Portuguese = "pt", Russian = "ru", Spanish = "es", Turkish = "tr",
                                    Ukrainian = "uk";
  static constexpr std::array Codes{English,    Chinese, German,  Hungarian, Italian,  Polish,
                                    Portuguese, Russian, Spanish, Turkish,   Ukrainian};

  static std::string Current();            // empty until one was chosen
  static void Set(std::string_view code);  // numbers and dates follow it: Culture::Current()
};

/// What the configuration says about the language.
struct LanguageConfig : Described {
  std::string Default;  // empty: that of the operating system
  FIELDS(Described, Default)
};

/// Chooses the language of the first start: the configured one, else that of the operating system.
class LanguageSelector {
 public:
  static inline Injected<IConfigProvider> ConfigProvider;
  std::string Language;
  std::string Resolve();
};

}  // namespace game
