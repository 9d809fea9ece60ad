/*
 * Fills in labels that compare owned amounts with required ones and colours them by the result. In
 * RequirementCounter, Reset hides the entries and then sets up the first through SetRequired;
 * SetHaveAt brings back others. RequirementLineView sets its whole line in one call.
 */
#include "extras/ui/numbers/requirement_labels.h"

#include "platform/ui/graphic.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"

namespace game {

void RequirementCounter::SetShown(int index, bool shown) {
  UiExt::SetActive(At(Texts, index), shown);
  At(Markers, index)->SetActive(shown);
}

void RequirementCounter::Reset(std::int32_t required) {
  // Starts as true because SetRequired can only keep it or lower it.
  AllMet = true;
  for (int i = 0; i < std::ssize(Required); ++i) {
    // Texts and Markers need an entry for each one in Required.
    SetShown(i, false);
    Required[i] = 0;
  }
  SetRequired(required);
}

void RequirementCounter::SetRequired(std::int32_t value) {
  At(Required, 0) = value;
  AllMet = AllMet && At(Have, 0) >= value;
  SetHave(At(Have, 0));
  SetShown(0, true);
}

void RequirementCounter::SetHave(std::int64_t have) {
  At(Have, 0) = have;
  At(Texts, 0)->SetContent(FormatPair(At(Required, 0), have));
  At(Texts, 0)->SetColor(ColourFor(At(Required, 0), have));
}

void RequirementCounter::SetHaveAt(std::uint8_t index, std::int64_t have) {
  At(Have, index) = have;
  At(Texts, index)->SetContent(FormatNumber(have));
  // No requirement is compared here, so the amount counts as enough.
  At(Texts, index)->SetColor(EnoughColour);
  SetShown(index, true);
}

void RequirementLineView::Set(int index, int have, int need, int needB, int, int haveB) {
  GetGameObject()->SetActive(index == -1);
  if (index != -1) return;
  AmountText->SetContent(FormatText("{0} / {1}", have, need));
  AmountText->SetColor(have < need ? AmountShortColour : AmountOkColour);
  CaptionText->SetContent(CaptionKey.Text());
  // The caption and graphics depend on both pairs, the amount text only on the first. With 5 of 3
  // and 0 of 1, the amount looks fine but the caption warns.
  const Color colour = have < need || haveB < needB ? CaptionShortColour : CaptionOkColour;
  CaptionText->SetColor(colour);
  GraphicA->SetColor(colour);
  GraphicB->SetColor(colour);
}

}  // namespace game
