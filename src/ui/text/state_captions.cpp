/*
 * Shows captions that depend on a state. The special state is remembered in a flag: while it is
 * set, ShowNormal keeps the caption and colour, and SetActive is the call that clears it. A label
 * begins as inactive, because Awake calls ShowInactive.
 */
#include "ui/text/state_captions.h"

#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"

namespace game {

void ToggleCaption::Set(bool flag) { Caption->SetContent((flag ? OnKey : OffKey).Text()); }

void LocalizedStateLabel::SetAlpha(float alpha) {
  for (auto& graphic : Graphics) {
    Color color = graphic->Color();
    graphic->SetColor({color.R, color.G, color.B, alpha});
    Group->Alpha = alpha;
  }
}

void LocalizedStateLabel::ShowNormal() {
  SetAlpha(1);
  // The alpha is already back at 1 here, so a special label is fully visible again but keeps its
  // caption.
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
// The second argument is written first: "3" and "10" give "(10 / 3)" after the special caption.
// The flag is not set, so a later ShowNormal can replace this text.
void LocalizedStateLabel::ShowWithValue(std::string_view first, std::string_view second) {
  Label->SetContent(FormatText("{0} ({1} / {2})", SpecialCaption.Text(), second, first));
  Label->SetColor(NormalColor);
}

void LocalizedStateLabel::SetActive(bool value) {
  // Must be cleared before ShowNormal, which would otherwise return early and leave the special
  // caption.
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
