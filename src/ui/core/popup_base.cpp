/*
 * Opens and closes a window through animator flags. Show and every activation lead to Open; Close
 * only starts the closing clip, and FinishHide deactivates the object at its end. Hide does both
 * at once.
 */
#include "ui/core/popup_base.h"

#include "platform/animation/animator.h"
#include "platform/core/game_object.h"
#include "platform/ui/canvas_group.h"
#include "ui/core/clips.h"
#include "ui/core/screen_state_manager.h"

namespace game {

void PopupBase::Show(std::vector<Ref<Animator>> background) {
  if (auto manager = ScreenStateManager::Instance()) {
    // The callback can outlive the popup, so it checks its reference first.
    manager->BackOverride = [self = Ref<PopupBase>(this)] {
      if (self) self->Close();
    };
  }
  backgroundAnimators = std::move(background);
  IsOpen = true;
  if (GetGameObject()->ActiveInHierarchy()) {
    Open();
  } else {
    // Activation calls OnEnable, which opens the popup; calling Open here as well would do it
    // twice.
    GetGameObject()->SetActive(true);
  }
}

void PopupBase::SetShown(bool isShown) {
  if (auto animator = GetComponent<Animator>()) animator->SetBool(ShownFlag, isShown);
}

void PopupBase::Open() {
  if (auto group = GetComponentInChildren<CanvasGroup>()) group->Alpha = 0;
  SetShown(true);
  for (auto& animator : backgroundAnimators) {
    if (animator && animator->IsActiveAndEnabled()) animator->SetBool(BackgroundFlag, false);
  }
}

void PopupBase::Close() {
  if (!IsOpen) return;
  ScreenStateManager::Instance()->ClearBackOverride();
  IsOpen = false;
  SetShown(false);
  RestoreBackgroundAnimators();
}

void PopupBase::RestoreBackgroundAnimators() {
  // The list is emptied first, so OnDisable after Close restores nothing twice.
  for (auto& animator : std::exchange(backgroundAnimators, {})) {
    if (animator && animator->IsActiveAndEnabled()) animator->SetBool(BackgroundFlag, true);
  }
}

void PopupBase::FinishHide() {
  // The popup was shown again while its closing clip ran, so it must stay.
  if (IsOpen) return Open();
  if (OnHidden) OnHidden();
  GetGameObject()->SetActive(false);
}

void PopupBase::Hide() {
  Close();
  FinishHide();
}

}  // namespace game
