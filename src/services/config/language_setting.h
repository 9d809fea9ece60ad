#pragma once

#include "framework/injected.h"
#include "framework/needs/config.h"

namespace game {

/// Reads and saves the language of the game's texts in the preferences.
struct LanguageSetting {
  static constexpr std::string_view English = "en", Chinese = "zh", German = "de", Hungarian = "hu", Italian = "it",
                                    Polish = "pl", Portuguese = "pt", Russian = "ru", Spanish = "es", Turkish = "tr",
                                    Ukrainian = "uk";
  static constexpr std::array Codes{English,    Chinese, German,  Hungarian, Italian,  Polish,
                                    Portuguese, Russian, Spanish, Turkish,   Ukrainian};

  static std::string Current();            // empty until a language was chosen
  static void Set(std::string_view code);  // also sets the format of numbers and dates
};

/// Holds the default language of the configuration.
struct LanguageConfig : Described {
  std::string Default;  // if empty, the language of the operating system
  FIELDS(Described, Default)
};

/// Chooses the language: the saved one, else the configured default, else that of the operating system.
class LanguageSelector {
 public:
  static inline Injected<IConfigProvider> ConfigProvider;
  std::string Language;
  std::string Resolve();
};

}  // namespace game
