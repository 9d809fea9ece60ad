/*
 * Opens and closes a list. A modal list also takes the back action and dims the given animators;
 * closing it undoes both, or leaves that to the callback.
 */
#include "ui/menu/animated_list_view.h"

#include "services/application/input_names.h"
#include "ui/animation/popup_background.h"
#include "ui/menu/back_override.h"

namespace game {

void AnimatedListView::Show(std::vector<Ref<Animator>> animators) {
  GetGameObject()->SetActive(true);
  Content->SetActive(true);
  if (!Modal) return;
  BackOverride::Take(this, &AnimatedListView::Close);
  isInFront = true;
  DimmedAnimators = std::move(animators);
  PopupBackground::Set(DimmedAnimators, false);
}

void AnimatedListView::Close() {
  if (CloseCallback) {
    // Cleared before the call, so a callback that calls Close again reaches the other branch
    // instead of itself.
    std::exchange(CloseCallback, nullptr)();
  } else {
    BackOverride::Leave(*this);
    if (Modal) PopupBackground::Set(std::exchange(DimmedAnimators, {}), true);
  }
  GetGameObject()->SetActive(false);
}

void AnimatedListView::Update() {
  // Closing needs the list in front in both the last frame and this one.
  const bool wasInFront = std::exchange(isInFront, BackOverride::IsTakenBy(*this));
  if (wasInFront && isInFront && InputNames::Button2Down() && Modal) Close();
}

}  // namespace game
