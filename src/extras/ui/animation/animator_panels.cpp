/*
 * Drives panels through their animators. One kind sets a bool in both directions, and the other
 * fires a trigger and also activates a separate object.
 */
#include "extras/ui/animation/animator_panels.h"

#include "platform/animation/animator.h"
#include "ui/animation/clips.h"

namespace game {

void VisibilityAnimatorPanel::Show() { Animator->SetBool(ShownFlag, true); }
void VisibilityAnimatorPanel::Hide() { Animator->SetBool(ShownFlag, false); }

void TriggerPanel::Show() {
  GetComponent<Animator>()->SetTrigger(ShowTrigger);
  Shown->SetActive(true);
}

}  // namespace game
