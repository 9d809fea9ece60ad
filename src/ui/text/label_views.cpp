/*
 * Gives labels a common surface and switches their captions. TextLabelAdapter forwards to one of
 * two text components, and its SetText notifies listeners. LocalizedStateLabel combines caption,
 * colour and opacity for each state; SetActive is the way back from the special state.
 */
#include "ui/text/label_views.h"

#include "platform/ui/canvas_group.h"
#include "platform/ui/mesh_text.h"
#include "platform/ui/selectable.h"

namespace game {

// At least one of the two must be set, because the callers use the result without a check.
Ref<Text> TextLabelAdapter::Label() const { return Primary ? Primary : Ref<platform::Text>(Tmp); }

std::string TextLabelAdapter::Text() const { return Label()->Content(); }
void TextLabelAdapter::SetText(std::string_view text) {
  Label()->SetContent(text);
  OnTextChanged.Invoke();
}
Color TextLabelAdapter::Color() const { return Label()->Color(); }
void TextLabelAdapter::SetColor(const platform::Color& color) { Label()->SetColor(color); }

int TextLabelAdapter::TmpOption() const {
  if (Tmp) return Tmp->PageToDisplay();
  Debug::LogWarning(Name() + " has no pages");
  return 0;
}
void TextLabelAdapter::SetTmpOption(int value) {
  // Pages belong to the mesh text, so Tmp is used here even when Primary supplies the text.
  if (!Tmp) return Debug::LogWarning(Name() + " has no pages");
  if (Tmp->PageToDisplay() != value) Tmp->SetPageToDisplay(value);
}
void TextLabelAdapter::ClearTmpText() {
  // Goes past SetText, so OnTextChanged is not raised.
  if (Tmp) Tmp->SetContent("");
}

void UpperCaseLabel::Apply() {
  auto label = GetComponent<Text>();
  // Converts what the label holds at this moment; a text set later keeps its case until Apply runs
  // again.
  label->SetContent(ToUpper(label->Content(), Culture::Current()));
}

void UpperCaseTextPanel::SetText(int label, std::string_view text) {
  At(Labels, label - 1)->SetContent(ToUpper(text, Culture::Current()));
}

void LocalizedStateLabel::SetAlpha(float alpha) {
  for (auto& graphic : Graphics) {
    Color color = graphic->Color();
    graphic->SetColor({color.R, color.G, color.B, alpha});
    Group->Alpha = alpha;
  }
}

void LocalizedStateLabel::ShowNormal() {
  SetAlpha(1);
  // In the special state only the opacity is restored; caption and colour stay as last written.
  if (Special) return;
  Label->SetContent(NormalCaption.Text());
  Label->SetColor(NormalColor);
}
void LocalizedStateLabel::ShowInactive() {
  SetAlpha(InactiveAlpha);
  Label->SetContent(InactiveCaption.Text());
  Label->SetColor(InactiveColor);
}
void LocalizedStateLabel::ShowSpecial() {
  Special = true;
  Label->SetContent(SpecialCaption.Text());
  Label->SetColor(NormalColor);
}
void LocalizedStateLabel::ShowWithValue(std::string_view first, std::string_view second) {
  // The second argument is written first: "10" and "4" give "(4 / 10)" after the caption. Special
  // is not set, so a later ShowNormal may replace this text.
  Label->SetContent(FormatText("{0} ({1} / {2})", SpecialCaption.Text(), second, first));
  Label->SetColor(NormalColor);
}

void LocalizedStateLabel::SetActive(bool value) {
  // Must come first, or ShowNormal would return early and keep the special caption.
  Special = false;
  if (value) {
    ShowNormal();
  } else {
    ShowInactive();
  }
}
void LocalizedStateLabel::SetSelectableInteractable(bool value) {
  if (SelectableObject) SelectableObject->GetComponent<Selectable>()->SetInteractable(value);
}
void LocalizedStateLabel::SetExtraVisible(bool value) {
  if (Extra) Extra->SetActive(value);
}

}  // namespace game
