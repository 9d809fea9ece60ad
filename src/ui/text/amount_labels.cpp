/*
 * Formats numbers, prices and counts for the labels of small views. Most methods write straight
 * through, while RequirementCounter keeps amounts between calls. Its slot 0 is compared with a
 * requirement, and the slots filled by SetHaveAt show a bare amount. Reset hides the slots and
 * then shows slot 0 again.
 */
#include "ui/text/amount_labels.h"

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"
#include "ui/looks/reveal_clip.h"
#include "ui/text/amount_label.h"

namespace game {

void CountedAmountRow::Set(int number, int total, int amount) {
  Number = number;
  StoredAmount = amount;
  Amount->Set(total, amount);
  CaptionText->SetContent(FormatText("{0} {1}", CaptionKey.Text(), number));
}

void PricePairView::Set(int fullPrice, int price) {
  FullPriceLabel->Colorize = true;
  PriceLabel->Colorize = false;
  FullPriceLabel->Set(fullPrice, price);
  PriceLabel->Set(fullPrice, price);
}

void LocalizedCountLabel::SetCount(std::int64_t count) { Text->SetContent(FormatText(FormatKey.Text(), count)); }

void RequirementCounter::SetShown(int index, bool shown) {
  // Texts and Markers are parallel lists, so an index must exist in both.
  UiExt::SetActive(At(Texts, index), shown);
  At(Markers, index)->SetActive(shown);
}

void RequirementCounter::Reset(std::int32_t required) {
  AllMet = true;
  // Goes by the length of Required, so Texts and Markers need at least as many entries. Have is
  // kept and counts against the new requirement.
  for (int i = 0; i < std::ssize(Required); ++i) {
    SetShown(i, false);
    Required[i] = 0;
  }
  SetRequired(required);
}

void RequirementCounter::SetRequired(std::int32_t value) {
  At(Required, 0) = value;
  // Can only turn AllMet off; Reset turns it on again. With 3 in Have and 5 required it becomes
  // false.
  AllMet = AllMet && At(Have, 0) >= value;
  // The amount is unchanged, but its text and colour depend on the new requirement and must be
  // written again.
  SetHave(At(Have, 0));
  SetShown(0, true);
}

void RequirementCounter::SetHave(std::int64_t have) {
  At(Have, 0) = have;
  // Having 3 of 5 shows "3 / 5" in ShortColour; having 5 of 5 switches to EnoughColour.
  At(Texts, 0)->SetContent(FormatPair(At(Required, 0), have));
  At(Texts, 0)->SetColor(ColourFor(At(Required, 0), have));
}

void RequirementCounter::SetHaveAt(std::uint8_t index, std::int64_t have) {
  At(Have, index) = have;
  At(Texts, index)->SetContent(FormatNumber(have));
  // Nothing is compared here, so the colour is the same for every amount, even 0.
  At(Texts, index)->SetColor(EnoughColour);
  SetShown(index, true);
}

void TintedLabel::SetHighlighted(bool on) { Label->SetColor(on ? Color::White : NormalColour.Color()); }
void TintedLabel::SetText(std::string_view value) { Label->SetContent(std::string(value).append(Suffix)); }

void AmountCaption::SetAmount(std::int64_t value, bool complete) {
  AmountCaptionText->SetContent(FormatText(AmountFormatKey.Text(), value) + (complete ? "" : SuffixKey.Text()));
}

void AmountCaption::SetTextAndIcon(std::string_view text, std::string_view key) {
  Label->SetContent(text);
  Icon->SetKey(key);
}

void AmountCaption::SetProgress(std::int64_t done, std::int64_t total) {
  // A total of 0 gives an empty bar instead of a division by zero. 3 of 4 gives 0.75, and 5 of 4
  // is clamped to 1 although the caption still reads "5 / 4".
  ProgressClip->SetEnd(total == 0 ? 0 : Mathf::Clamp01(static_cast<float>(done) / static_cast<float>(total)));
  ProgressCaptionText->SetContent(FormatText("{0} / {1}", done, total));
}

void NumberedIconRow::Set(int index, std::string_view text) {
  Label->SetContent(text);
  // Widened before the addition, so the largest int does not overflow.
  ShowNumberIcon(*Icon, std::int64_t{index} + 1);
}

void PrefixedNumberLabel::Show(std::int64_t number) { Text->SetContent(Write(number)); }

std::int32_t IntFromText::Value() const { return ParseInt32(Text->Content()); }

}  // namespace game
