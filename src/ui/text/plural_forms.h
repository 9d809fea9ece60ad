#pragma once

#include "framework/framework.h"

namespace game {

enum class PluralForm { Many = 0, One = 1, Few = 2 };  // languages with two forms have no Few
NAMES(PluralForm, Many, One, Few)

/// Chooses the plural form that a noun has after a number, in the language of the game.
struct PluralForms {
  static constexpr std::string_view NumberPlaceholder = "{count}", WordPlaceholder = "{word}";

  static PluralForm FormFor(int count);
  /// Parses a text such as "One:coin Few:coins Many:coins".
  static OrderedMap<PluralForm, std::string> ParseForms(std::string_view forms);
  static std::string SelectText(std::string_view forms, int count);  // returns `forms` if the text is invalid

  static PluralForm FirstLanguageRule(int count);   // One: 1, 21, 31 ...; Few: 2 to 4, 22 to 24 ...; Many: others
  static PluralForm SecondLanguageRule(int count);  // One: 1; Many: others
  static PluralForm ThirdLanguageRule(int count);   // One: 1; Few: 2 to 4, 22 to 24 ...; Many: others
};

}  // namespace game
