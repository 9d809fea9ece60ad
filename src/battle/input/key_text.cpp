/*
 * Turns a key code into the text shown to the player. A label from the platform comes first, then
 * the fixed table, then numbered names for digits, keypad and mouse, and finally the name of the
 * enum value.
 */
#include "battle/input/key_text.h"

#include "ui/text/localization.h"

namespace game {

std::string KeyText::ForKeyCode(KeyCode key) {
  using enum KeyCode;
  static const std::unordered_map<KeyCode, std::string_view> texts{
      {None, ""},       {Quote, "'"},        {Comma, ","},          {Minus, "-"},        {KeypadMinus, "-"},
      {Period, "."},    {KeypadPeriod, "."}, {Slash, "/"},          {KeypadDivide, "/"}, {Semicolon, ";"},
      {Less, "<"},      {Equals, "="},       {LeftBracket, "["},    {Backslash, "\\"},   {RightBracket, "]"},
      {BackQuote, "`"}, {Delete, "Del"},     {KeypadMultiply, "*"}, {KeypadPlus, "+"},   {UpArrow, "↑"},
      {DownArrow, "↓"}, {RightArrow, "→"},   {LeftArrow, "←"},      {Insert, "Ins"}};
  // The number is the distance from `first`, so Keypad7 becomes "Num 7".
  auto numbered = [&](std::string_view prefix, KeyCode first) {
    return std::string(prefix) + std::to_string(static_cast<int>(key) - static_cast<int>(first));
  };
  if (const std::string label = platform::Input::LabelOf(key); !label.empty()) return label;
  if (auto found = texts.find(key); found != texts.end()) return std::string(found->second);
  if (key >= Alpha0 && key <= Alpha9) return numbered("", Alpha0);
  if (key >= Keypad0 && key <= Keypad9) return numbered("Num ", Keypad0);
  if (key >= Mouse0 && key <= Mouse6) {
    const std::string own = Localization::Provider ? Localization::Get("mouseButton") : std::string();
    // Counting starts one code below Mouse0, so Mouse0 reads "Mouse 1". The English word also
    // stands in when there is no localization provider or its text is empty.
    return numbered(own.empty() ? "Mouse " : own + " ", static_cast<KeyCode>(static_cast<int>(Mouse0) - 1));
  }
  return std::string(NameOf(key));
}

}  // namespace game
