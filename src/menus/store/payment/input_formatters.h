/*
 * Filters for text inputs that rewrite what the player types. Prepare can change the whole text
 * first; MapChar then gives the replacement for one character. Only the card number depends on the
 * position of a character, so the other two filters leave the text unchanged in Prepare.
 */
#pragma once

#include "framework/framework.h"
#include "platform/core/fields.h"
#include "platform/core/text.h"
#include "ui/text_input/input_text_transformer.h"

namespace game {

/// Formats a card number: only digits, in groups of four.
class CardNumberFormatter : public InputTextTransformer {
 public:
  // Zero-based positions of the digits that get a separator in front. There is no 16, so the
  // digits of a longer number stay in the last group.
  std::vector<int> GroupStarts{4, 8, 12};
  std::string Separator = " ";
  FIELDS(InputTextTransformer, GroupStarts, Separator)

  std::string FormatChar(char32_t character, int position) const;
  // Undoes the grouping. An empty separator means that there is nothing to remove.
  std::string Strip(const std::string& text) const {
    return Separator.empty() ? text : ReplaceAll(text, Separator, "");
  }

 private:
  std::string Prepare(const std::string& text) override;
  std::string MapChar(char32_t character, int index) override { return FormatChar(character, index); }
};

class DigitsOnlyFilter : public InputTextTransformer {
 public:
  FIELDS(InputTextTransformer)

 private:
  std::string Prepare(const std::string& text) override { return text; }
  std::string MapChar(char32_t character, int) override;
};

/// Keeps the characters that a name on a card can have, as capital letters.
class UpperCaseCharFilter : public InputTextTransformer {
 public:
  // The hyphen stands last in the brackets, so it means itself and not a range.
  static constexpr std::string_view CharFilterPattern = R"([\p{L} .'-])";
  FIELDS(InputTextTransformer)

  static std::string FormatChar(char32_t character);

 private:
  std::string Prepare(const std::string& text) override { return text; }
  std::string MapChar(char32_t character, int) override { return FormatChar(character); }
};

}  // namespace game
