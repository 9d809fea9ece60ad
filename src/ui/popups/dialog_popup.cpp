/*
 * Runs a dialog with one or two buttons. A click closes the popup and then schedules an event on
 * the popup's entity, and the event's type tells which button it was.
 */
#include "ui/popups/dialog_popup.h"

#include "framework/engine/engine.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "ui/popups/popup_events.h"

namespace game {

void DialogPopup::CloseUnlessGuided() {
  // Without a registered IsGuided the popup closes freely. The two buttons do not ask it and close
  // in either case.
  if (!IsGuided || !IsGuided()) Close();
}

void DialogPopup::BindButtons() {
  FirstButton->OnClick.AddListener(this, &DialogPopup::OnFirstButton);
  if (SecondButton) SecondButton->OnClick.AddListener(this, &DialogPopup::Confirm);
}

template <class E>
void DialogPopup::CloseWith() {
  // Closing comes first and does not depend on the entity: a popup without one still closes, but
  // no event is sent.
  Close();
  auto holder = GetComponent<EntityBehaviour>();
  if (holder && holder->Entity) Container->GetEngine().ScheduleEventOfType<E>(*holder->Entity);
}
void DialogPopup::OnFirstButton() { CloseWith<DialogFirstButtonEvent>(); }
void DialogPopup::Confirm() { CloseWith<DialogSecondButtonEvent>(); }

// Hides the label's object when the text is empty and shows it again for the next text that is
// not.
static void SetOptionalText(const Ref<Text>& label, std::string_view text) {
  label->SetContent(text);
  label->GetGameObject()->SetActive(!text.empty());
}
void DialogPopup::SetTitle(std::string_view text) { SetOptionalText(TitleText, text); }
void DialogPopup::SetMessage(std::string_view text) { SetOptionalText(MessageText, text); }
void DialogPopup::SetFirstCaption(std::string_view text) { FirstCaption->SetContent(text); }
void DialogPopup::SetSecondCaption(std::string_view text) { SecondCaption->SetContent(text); }

}  // namespace game
