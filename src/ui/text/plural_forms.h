#pragma once

#include "framework/framework.h"

namespace game {

enum class PluralForm { Many = 0, One = 1, Few = 2 };  // languages with two forms have no Few
NAMES(PluralForm, Many, One, Few)

/// The form that a counted noun takes in the language of the game.
struct PluralForms {
  static PluralForm FormFor(int count);
  /// Reads "One:coin Few:coins Many:coins".
  static OrderedMap<PluralForm, std::string> ParseForms(std::string_view forms);
  static std::string SelectText(std::string_view forms, int count);  // the forms themselves when they are broken

  static PluralForm FirstLanguageRule(int count);   // 1 and 21; 2 to 4; all others
  static PluralForm SecondLanguageRule(int count);  // 1 and all others
  static PluralForm ThirdLanguageRule(int count);   // 1; 2 to 4 and 22 to 24; all others
};

}  // namespace game
