/*
 * Fills rows that pair a caption with a number, mostly through Captioned and DecimalText. The rows
 * hold no copy of the numbers, so new values have to be passed in again.
 */
#include "ui/numbers/value_rows.h"

#include "content/pictures/sprite_by_key_image.h"
#include "platform/ui/text.h"
#include "platform/ui/toggle.h"
#include "ui/numbers/number_labels.h"
#include "ui/numbers/stat_value_label.h"

namespace game {
namespace {

std::string Captioned(const LocalizedKey& caption, std::string_view value) {
  return FormatText("{0}: {1}", caption.Text(), value);
}

}  // namespace

void CountLabel::SetCount(int count) {
  Text->SetContent(Captioned(Caption, DecimalText(count)));
  // A new count also undoes an earlier Hide.
  SetDecorations(true);
}

void CountLabel::SetDecorations(bool shown) {
  for (auto& decoration : Decorations) decoration->SetActive(shown);
}

void RatingRow::Set(std::string_view name, std::string_view iconKey, double rating) {
  Name->SetContent(name);
  // Rounds to a whole number before the conversion, which would otherwise cut off the decimals:
  // 4.7 shows as 5. In the default rounding mode halves go to the even neighbour, so 2.5 shows as
  // 2.
  Value->SetContent(Captioned(Caption, DecimalText(TruncToInt64(std::nearbyint(rating)))));
  Icon->SetKey(iconKey);
}

void KeyedValueRow::Set(std::int64_t value, std::string_view iconKey) {
  ValueText->SetContent(Captioned(CaptionKey, DecimalText(value)));
  CaptionText->SetContent(SecondCaptionKey.Text());
  Icon->SetKey(iconKey);
}

bool ToggleValueRow::IsOn() const { return Toggle->IsOn(); }
void ToggleValueRow::SetIsOn(bool isOn) { Toggle->SetIsOn(isOn); }

void ToggleValueRow::SetTexts(std::string_view text, std::string_view first, std::string_view second) {
  // Template and SecondText are assigned before SetText is called, so that the call already finds
  // the new texts in place.
  Label->Template = text;
  Label->SecondText = second;
  Label->SetText(first);
}

}  // namespace game
