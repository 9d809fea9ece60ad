/*
 * Writes two pairs of numbers into two texts; each setter redraws its own pair at once. The first
 * pair also goes to the battle presence as the score, if there is a presence. The second pair
 * passes through the converter and can reserve a width that does not depend on which digits it
 * shows.
 */
#include "battle/hud/gauges/ratio_text.h"

#include "model/battle/battle_presence.h"
#include "platform/ui/layout_element.h"
#include "ui/building/component_util.h"

namespace game {

void RatioText::SetFirst(int value) {
  first = value;
  UpdateRatio();
}
void RatioText::SetSecond(int value) {
  second = value;
  UpdateRatio();
}
void RatioText::SetLeft(int value) {
  left = value;
  UpdateFormatted();
}
void RatioText::SetRight(int value) {
  right = value;
  UpdateFormatted();
}
// The function must not be empty: UpdateFormatted calls it immediately, and an empty std::function
// throws.
void RatioText::SetConverter(TextOf value) {
  converter = std::move(value);
  UpdateFormatted();
}
void RatioText::SetFixedWidth(bool value) {
  hasFixedWidth = value;
  UpdateFormatted();
}

void RatioText::UpdateRatio() {
  FirstText->SetContent(PairFormat(platform::ToText(first), platform::ToText(second)));
  if (auto* presence = IBattlePresence::Current()) presence->SetScore(first, second);
}

void RatioText::UpdateFormatted() {
  std::string leftText = converter(left), rightText = converter(right);
  SecondText->SetContent(PairFormat(leftText, rightText));
  auto layout = ComponentUtil::GetOrAddOn<LayoutElement>(SecondText);
  // A negative width means no preference. Setting it also removes the width left from when the
  // fixed width was on.
  float width = -1;
  if (hasFixedWidth) width = SecondText->GetPreferredValues(PairFormat(WidestText(leftText), WidestText(rightText))).X;
  layout->SetPreferredWidth(width);
}

// Replaces each digit with the widest one. If that is 8, the text 1:05 is measured as 8:88. The
// number of digits still counts, so going from 9 to 10 widens the text.
std::string RatioText::WidestText(std::string_view text) {
  if (widestDigit == 0) {
    auto widthOf = [this](char digit) { return SecondText->GetPreferredValues(std::string_view(&digit, 1)).X; };
    constexpr std::string_view digits = "0123456789";
    widestDigit =
        *std::max_element(digits.begin(), digits.end(), [&](char a, char b) { return widthOf(a) < widthOf(b); });
  }
  std::string wide(text);
  for (char& character : wide) {
    if (character >= '0' && character <= '9') character = widestDigit;
  }
  return wide;
}

// Keeps the four numbers and does not redraw; the new converter and width show with the next
// update of the second pair.
void RatioText::Reset() {
  converter = &DefaultConverter;
  hasFixedWidth = false;
  GetGameObject()->SetActive(false);
}

}  // namespace game
