/*
 * Opens and closes a list over the screen. A modal list also takes over the back action and
 * switches the given background animators, and Close reverses both unless a CloseCallback is set,
 * which runs instead.
 */
#include "menus/panels/animated_list_view.h"

#include "services/util/input_names.h"
#include "ui/core/popup_base.h"
#include "ui/core/screen_state_manager.h"

namespace game {

void AnimatedListView::Show(std::vector<Ref<Animator>> animators) {
  GetGameObject()->SetActive(true);
  Content->SetActive(true);
  if (!Modal) return;
  ScreenStateManager::Instance()->BackOverride = [self = Ref<AnimatedListView>(this)] {
    // The override can outlive the view, so the reference is tested at the call.
    if (self) self->Close();
  };
  DimmedAnimators = std::move(animators);
  PopupBackground::Set(DimmedAnimators, false);
}

void AnimatedListView::Close() {
  if (CloseCallback) {
    // The member is emptied before the call, so a callback that calls Close again doesn't start
    // itself twice.
    std::exchange(CloseCallback, nullptr)();
  } else if (Modal) {
    ScreenStateManager::Instance()->ClearBackOverride();
    PopupBackground::Set(std::exchange(DimmedAnimators, {}), true);
  }
  GetGameObject()->SetActive(false);
}

void AnimatedListView::Update() {
  if (InputNames::Button2Down() && Modal) Close();
}

}  // namespace game
