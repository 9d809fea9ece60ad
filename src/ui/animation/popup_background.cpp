/*
 * Writes one flag to a list of animators and skips those that are null, disabled or inactive.
 */
#include "ui/animation/popup_background.h"

#include "platform/animation/animator.h"

namespace game {

void PopupBackground::Set(const std::vector<Ref<Animator>>& animators, bool isRunning) {
  for (auto& animator : animators) {
    if (animator && animator->IsActiveAndEnabled()) animator->SetBool(Flag, isRunning);
  }
}

}  // namespace game
