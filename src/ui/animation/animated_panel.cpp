/*
 * Fades panels in and out through an animator flag, with Visible as the wanted state that Show and
 * Hide set before they touch the object; a panel group shows one panel and hides the rest.
 */
#include "ui/animation/animated_panel.h"

#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/clips.h"

namespace game {

void AnimatedPanel::Show() {
  Visible = true;
  if (Content) Content->Refresh();
  if (GetGameObject()->ActiveInHierarchy()) {
    PrepareShow();
  } else {
    // Once the object is active in the hierarchy, OnEnable finds Visible already set and runs
    // PrepareShow, so the fade starts on this path too.
    GetGameObject()->SetActive(true);
  }
}

void AnimatedPanel::Hide() {
  Visible = false;
  if (GetGameObject()->ActiveInHierarchy()) {
    GetComponent<Animator>()->SetBool(ShownFlag, false);
  } else {
    GetGameObject()->SetActive(false);
  }
  Send(PanelHidden());
}

void AnimatedPanel::PrepareShow() {
  GetComponent<CanvasGroup>()->Alpha = 0;
  GetComponent<Animator>()->SetBool(ShownFlag, true);
}

void AnimatedPanel::OnEnable() {
  if (Visible) {
    PrepareShow();
  } else {
    GetGameObject()->SetActive(false);
  }
}

void AnimatedPanelGroup::ShowOnly(int index) {
  CurrentIndex = index;
  auto panels = Panels();
  auto shown = At(panels, index);
  shown->Show();
  for (auto& panel : panels) {
    if (panel != shown) panel->Hide();
  }
}

void AnimatedPanelGroup::HideAll() {
  for (auto& panel : Panels()) panel->Hide();
}

}  // namespace game
