/*
 * Drives several small notices and the message texts that carry one coloured value. NoticePopup
 * claims the back action through BackOverride, while LockingNotice locks the screen state in Show
 * and unlocks it in Close. ColoredValueMessage alternates between an input state and a message
 * state, and each opening starts at the input. It and SlotHintMessage build their sentences with
 * ColouredValueText::Fill.
 */
#include "ui/popups/notice_popups.h"

#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "services/application/input_names.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_ext.h"
#include "ui/building/widget_tree.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/text/color_tags.h"

namespace game {
void NoticePopup::Show(bool withDetail) {
  BackOverride::Take(this, &NoticePopup::Hide);
  UiExt::SetActive(Detail, withDetail);
  GetGameObject()->SetActive(true);
  GetComponent<Animator>()->SetBool(ShownFlag, true);
}

void NoticePopup::Hide() {
  GetComponent<Animator>()->SetBool(ShownFlag, false);
  GetGameObject()->SetActive(false);
  BackOverride::Leave(*this);
}

void NoticePopup::HideOnButton2() {
  if (InputNames::Button2Down()) Hide();
}

void LockingNotice::Start() { CloseButton->OnClick.AddListener(this, &LockingNotice::Close); }

void LockingNotice::Show() {
  ScreenStateManager::Instance()->Lock();
  Text->SetContent(MessageKey.Text());
  GetGameObject()->SetActive(true);
  GetComponent<Animator>()->SetBool(ShownFlag, true);
}

// Releases the lock that Show took. The object stays active here, and only the animator flag
// changes.
void LockingNotice::Close() {
  ScreenStateManager::Instance()->Unlock();
  GetComponent<Animator>()->SetBool(ShownFlag, false);
}

void LockingNotice::Hide() {
  GetGameObject()->SetActive(false);
  GetComponent<Animator>()->SetBool(ShownFlag, false);
}

// Each placeholder in the localized sentence gives way to the value inside a rich-text colour tag.
// The sentence "Slot {value} is free" with the value "3" keeps its words, and only the 3 is
// coloured.
std::string ColouredValueText::Fill(const LocalizedKey& text, const PaletteColorRef& colour, std::string_view value) {
  // A reference without a palette has no colour to look up, so white stands in for it.
  Color shade = colour.Palette ? colour.Color() : Color::White;
  return ReplaceAll(text.Text(), Placeholder, FormatText("<color=#{0}>{1}</color>", UiColorUtil::ToHex(shade), value));
}

void SlotHintMessage::Show(std::string_view value) {
  Label->SetContent(ColouredValueText::Fill(Template, ValueColour, value));
}

void ColoredValueMessage::Open() {
  PopupBase::Open();
  ResetToInput();
  ConfirmButton->SetInteractable(false);
}

void ColoredValueMessage::ResetToInput() {
  MessageState->SetActive(false);
  InputState->SetActive(true);
  InputField->ActivateInputField();
}

// Unlike the inherited Show, this overload doesn't open the popup. It only swaps the input for the
// message, which lasts until ResetToInput runs at the next opening.
void ColoredValueMessage::Show(std::string_view value) {
  MessageText->SetContent(ColouredValueText::Fill(MessageKey, ValueColour, value));
  InputState->SetActive(false);
  MessageState->SetActive(true);
}

void ColoredValueMessage::SetTitleShown(bool shown) {
  TitleText->SetContent(shown ? TitleKey.Text() : "");
  // The line shrinks from 80 to 30 without a title but keeps some height.
  WidgetTree::SetHeight(TitleText->GetRectTransform(), shown ? 80 : 30);
}

}  // namespace game
