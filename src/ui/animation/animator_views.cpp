/*
 * Passes clicks, flags and clip values on to an animator or a material. The target is either held
 * in a field or found on the same object, and has to be there before a call.
 */
#include "ui/animation/animator_views.h"

#include "platform/animation/animator.h"
#include "platform/graphics/material.h"
#include "platform/ui/button.h"
#include "platform/ui/graphic.h"
#include "ui/building/ui_ext.h"

namespace game {

void OneShotAnimatorButton::Start() { Button->OnClick.AddListener(this, &OneShotAnimatorButton::OnClick); }

void OneShotAnimatorButton::OnClick() {
  Button->OnClick.RemoveListener(this, &OneShotAnimatorButton::OnClick);
  Animator->SetBool(ClickedFlag, true);
}

void TriggeredAnimationView::Replay() {
  UiExt::SetActive(Animator, false);
  UiExt::SetActive(Animator, true);
}

// The trigger is dropped, not kept for later, while the animator's own object is switched off.
void TriggeredAnimationView::FireTrigger() {
  if (Animator->GetGameObject()->ActiveSelf()) Animator->SetTrigger(Trigger);
}

void FlagAnimator::SetFlag(bool flag) {
  Flag = flag;
  GetComponent<Animator>()->SetBool(FlagParameter, flag);
}

void GraphicMaterialFloat::Set(std::string_view property, float value) {
  GetComponent<Graphic>()->Material()->SetFloat(property, value);
}

}  // namespace game
