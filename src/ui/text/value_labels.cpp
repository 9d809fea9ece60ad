/*
 * Fills labels, rows and counters with numbers and localized captions. Numbers pass through
 * DecimalText, which writes them for the current culture, and Captioned puts a caption before
 * them; the requirement line formats its amounts itself. Captions are looked up at each call, so a
 * change of language shows after the next call and not before.
 */
#include "ui/text/value_labels.h"

#include "content/pictures/sprite_by_key_image.h"
#include "platform/ui/graphic.h"
#include "platform/ui/text.h"
#include "platform/ui/toggle.h"
#include "ui/text/amount_label.h"
#include "ui/text/stat_value_label.h"

namespace game {
namespace {

std::string Captioned(const LocalizedKey& caption, std::string_view value) {
  return FormatText("{0}: {1}", caption.Text(), value);
}

// Activates the line for an empty text too. The line object itself must carry the text component.
void ShowLine(GameObject& line, std::string_view text) {
  line.GetComponent<Text>()->SetContent(text);
  line.SetActive(true);
}

}  // namespace

std::string DecimalText(std::int64_t value) { return FormatNumber(value, {}, Culture::Current()); }

void NumberLabel::SetValue(std::int32_t value) { Text->SetContent(DecimalText(value)); }

void ValueLabel::SetValue(std::int64_t value) { Text->SetContent(DecimalText(value)); }

// Also switches the decorations on, even for a count of 0, so a Hide has to come after this call
// to last.
void CountLabel::SetCount(int count) {
  Text->SetContent(Captioned(Caption, DecimalText(count)));
  SetDecorations(true);
}

void CountLabel::SetDecorations(bool shown) {
  for (auto& decoration : Decorations) decoration->SetActive(shown);
}

void RatingRow::Set(std::string_view name, std::string_view iconKey, double rating) {
  Name->SetContent(name);
  // With the default rounding mode, halves go to the even neighbour: 2.5 is shown as 2 and 3.5 as
  // 4.
  Value->SetContent(Captioned(Caption, DecimalText(TruncToInt64(std::nearbyint(rating)))));
  Icon->SetKey(iconKey);
}

void KeyedValueRow::Set(std::int64_t value, std::string_view iconKey) {
  ValueText->SetContent(Captioned(CaptionKey, DecimalText(value)));
  CaptionText->SetContent(SecondCaptionKey.Text());
  Icon->SetKey(iconKey);
}

// Keeps the number in `Value` as well, and replaces a default hint left by ShowDefault.
void ResourceCounterView::SetValue(std::int64_t value) {
  Value = value;
  ValueText->SetContent(DecimalText(value));
  Hint->Text = HintKey.Text();
}

void ResourceCounterView::SetAmount(std::int32_t amount) {
  // The badge is the parent of the amount label, so the object with `Amount` needs a parent, which
  // is hidden at 0 and below.
  Amount->GetTransform()->Parent()->GetGameObject()->SetActive(amount > 0);
  Amount->Set(0, amount);
}

// Changes the shown text and the hint but not `Value`, which still holds the last number set.
void ResourceCounterView::ShowDefault() {
  ValueText->SetContent(DefaultValueKey.Text());
  Hint->Text = DefaultHintKey.Text();
}

void ToggleCaption::Set(bool flag) { Caption->SetContent((flag ? OnKey : OffKey).Text()); }

// For an index other than -1 the line is hidden and its old texts and colours stay.
void RequirementLineView::Set(int index, int have, int need, int needB, int, int haveB) {
  GetGameObject()->SetActive(index == -1);
  if (index != -1) return;
  AmountText->SetContent(FormatText("{0} / {1}", have, need));
  // The amount looks at the first pair alone: 3 of 5 gives "3 / 5" in the short colour.
  AmountText->SetColor(have < need ? AmountShortColour : AmountOkColour);
  CaptionText->SetContent(CaptionKey.Text());
  // The caption and both graphics look at both pairs. With 5 of 5 and 1 of 2, the amount has its
  // normal colour, but these take the short one.
  const Color colour = have < need || haveB < needB ? CaptionShortColour : CaptionOkColour;
  CaptionText->SetColor(colour);
  GraphicA->SetColor(colour);
  GraphicB->SetColor(colour);
}

// Title and body may both hold line breaks written as a backslash and an n, which are turned into
// real ones here.
void TwoTextItemView::SetData(const Boxed& data) {
  const auto& [title, body] = data.As<TitledText>();
  TitleText->SetContent(ReplaceAll(title, "\\n", "\n"));
  BodyText->SetContent(ReplaceAll(body, "\\n", "\n"));
}

void TwinLabelView::SetText(std::string_view text) {
  FirstLabel->SetContent(text);
  SecondLabel->SetContent(text);
}

// Activates the object even for an empty text, and does not hide it again.
void TextReveal::Show(std::string_view text) {
  GetGameObject()->SetActive(true);
  Label->SetContent(text);
}

std::string InfoPairView::First() const { return FirstLine->GetComponent<Text>()->Content(); }
// Shows the line but leaves `Panel` as it is; SetShown switches that.
void InfoPairView::SetFirst(std::string_view text) { ShowLine(*FirstLine, text); }
std::string InfoPairView::Second() const { return SecondLine->GetComponent<Text>()->Content(); }
void InfoPairView::SetSecond(std::string_view text) { ShowLine(*SecondLine, text); }

bool ToggleValueRow::IsOn() const { return Toggle->IsOn(); }
void ToggleValueRow::SetIsOn(bool isOn) { Toggle->SetIsOn(isOn); }

void ToggleValueRow::SetTexts(std::string_view text, std::string_view first, std::string_view second) {
  // The template and the second text are stored before SetText is called, so that the call finds
  // the new values.
  Label->Template = text;
  Label->SecondText = second;
  Label->SetText(first);
}

}  // namespace game
