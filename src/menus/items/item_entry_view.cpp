/*
 * Fills the texts, pictures and button of entry views from plain data structs. Each Setup writes
 * the fields of its own class and then calls ShowExtras, which writes the bonuses, stores the two
 * callback values and ends with SetLocked. References are expected to be set before any of this
 * runs; GroupedNumberText and ActionButton are the ones that may be empty.
 */
#include "menus/items/item_entry_view.h"

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "platform/ui/graphic.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"
#include "ui/numbers/number_text.h"

namespace game {

void BonusEntryView::SetLocked(bool isLocked) {
  if (ActionButton) return ActionButton->SetInteractable(!isLocked);
  Debug::LogWarning(FormatText("The entry {0} has no button", Name()), this);
}

void BonusEntryView::ShowExtras(const Extras& extras) {
  BonusTextA->SetContent(FormatText("+{0}%", extras.BonusA));
  BonusTextB->SetContent(FormatText("+{0}%", extras.BonusB));
  PrimaryData = extras.Primary;
  SecondaryData = extras.Secondary;
  if (GroupedNumberText) GroupedNumberText->SetContent(NumberText::FormatInt(extras.Number));
  SetLocked(extras.Locked);
}

void ItemEntryView::Setup(const Content& content, const Extras& extras) {
  Title->SetColor(content.TitleColor);
  Icon->SetKey(content.IconKey);
  if (content.Title) {
    // Nothing takes the place of a removed break tag, so the words on its two sides join unless
    // the text also has a space there.
    Title->SetContent(ReplaceAll(*content.Title, DroppedFromTitle, ""));
    Title->SetFontStyle(content.Emphasise ? FontStyle::Bold : FontStyle::Normal);
  }
  ShowLevelIcon(*KindIcon, content.KindIndex);
  // The arguments go in as A, C, B. With A=1, B=2 and C=3, the text is "1 / 2" for two values and
  // "1 / 3 / 2" for three.
  ValueText->SetContent(
      FormatText(content.TwoValues ? "{0} / {2}" : "{0} / {1} / {2}", content.A, content.C, content.B));
  ShowExtras(extras);
}

void ItemEntryView::SetTitleAndValue(std::string_view text, std::string_view value) {
  ValueText->SetContent(text);
  if (GroupedNumberText) GroupedNumberText->SetContent(value);
}

void NumberedEntryView::Setup(const Content& content, const Extras& extras) {
  Debug::Log("Updated a numbered entry", GetGameObject());
  Tint->SetColor(content.Tint);
  ShowNumberIcon(*KindIcon, content.IconNumber);
  LineText->SetContent(content.Line);
  FirstNumberText->SetContent(FormatNumber(content.FirstNumber));
  SecondNumberText->SetContent(FormatNumber(content.SecondNumber));
  ShowExtras(extras);
}

void NumberedEntryView::SetCountText(std::int64_t count) {
  CountText->SetContent(FormatText(CountTemplate.Text(), count));
}

}  // namespace game
