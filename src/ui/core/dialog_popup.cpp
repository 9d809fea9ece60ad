/*
 * Runs a popup whose visibility follows an animator flag, with up to two buttons that close it and
 * report to the bound entity. Show claims the back action and sets IsOpen, Open starts the
 * animation, and Close gives the back action up and clears the flag. The object stays active after
 * Close until FinishHide deactivates it, so IsOpen, not the active state, tells whether the popup
 * is wanted.
 */
#include "ui/core/dialog_popup.h"

#include "framework/engine/engine.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/text.h"
#include "tutorial/tutorial_overlay.h"
#include "ui/core/clips.h"
#include "ui/core/popup_events.h"
#include "ui/core/screen_state_manager.h"

namespace game {

void DialogPopup::Show(std::vector<Ref<Animator>> background) {
  ScreenStateManager::Instance()->BackOverride = [self = Ref<DialogPopup>(this)] {
    if (self) self->Close();
  };
  BackgroundAnimators = std::move(background);
  IsOpen = true;
  if (GetGameObject()->ActiveInHierarchy()) {
    Open();
  } else {
    GetGameObject()->SetActive(true);
  }
  // Activating the object can run other code that closes the popup, so IsOpen is read again;
  // otherwise a closed popup would be marked open.
  if (IsOpen) MarkPopupOpen(*this, true);
}

void DialogPopup::Open() {
  GetComponentInChildren<CanvasGroup>()->Alpha = 0;
  GetComponent<Animator>()->SetBool(ShownFlag, true);
  PopupBackground::Set(BackgroundAnimators, false);
}

void DialogPopup::Close() {
  ScreenStateManager::Instance()->ClearBackOverride();
  IsOpen = false;
  GetComponent<Animator>()->SetBool(ShownFlag, false);
  MarkPopupOpen(*this, false);
  PopupBackground::Set(BackgroundAnimators, true);
}

void DialogPopup::FinishHide() {
  // Show may be called while the hide animation still plays. For the order Close, Show,
  // FinishHide, IsOpen is true again here and the popup reopens instead of vanishing.
  if (IsOpen) {
    Open();
  } else {
    GetGameObject()->SetActive(false);
  }
}

void DialogPopup::CloseUnlessGuided() {
  auto overlay = TutorialOverlay::Instance();
  // A missing overlay counts as no guidance, so the popup closes.
  if (!overlay || !overlay->IsShown) Close();
}

void DialogPopup::BindButtons() {
  FirstButton->OnClick.AddListener(this, &DialogPopup::OnFirstButton);
  if (SecondButton) SecondButton->OnClick.AddListener(this, &DialogPopup::Confirm);
}

template <class E>
void DialogPopup::CloseWith() {
  Close();
  auto holder = GetComponent<EntityBehaviour>();
  // Without a bound entity the popup still closes, but no event is scheduled.
  if (holder && holder->Entity) Container->GetEngine().ScheduleEventOfType<E>(*holder->Entity);
}
void DialogPopup::OnFirstButton() { CloseWith<DialogFirstButtonEvent>(); }
void DialogPopup::Confirm() { CloseWith<DialogSecondButtonEvent>(); }

static void SetOptionalText(const Ref<Text>& label, std::string_view text) {
  label->SetContent(text);
  label->GetGameObject()->SetActive(!text.empty());
}
void DialogPopup::SetTitle(std::string_view text) { SetOptionalText(TitleText, text); }
void DialogPopup::SetMessage(std::string_view text) { SetOptionalText(MessageText, text); }
void DialogPopup::SetFirstCaption(std::string_view text) { FirstCaption->SetContent(text); }
void DialogPopup::SetSecondCaption(std::string_view text) { SecondCaption->SetContent(text); }

}  // namespace game
