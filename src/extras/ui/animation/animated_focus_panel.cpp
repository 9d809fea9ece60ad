/*
 * Sets the animator flag that shows or hides the panel, then moves the focus as soon as the chosen
 * control can take it.
 */
#include "extras/ui/animation/animated_focus_panel.h"

#include "platform/animation/animator.h"
#include "platform/ui/selectable.h"
#include "ui/animation/clips.h"

namespace game {

void AnimatedFocusPanel::Switch(bool shown, const Ref<Selectable>& focus) {
  GetComponent<Animator>()->SetBool(ShownFlag, shown);
  // Ends a wait left from the previous switch. Otherwise a quick Show and Hide could select the
  // control of the wrong state later.
  StopCoroutine(focusing);
  if (GetGameObject()->ActiveInHierarchy()) focusing = StartCoroutine(FocusWhenShown(focus));
}

// The reference is taken by value because the coroutine outlives the call. A null or destroyed
// control ends the wait without a selection.
Routine AnimatedFocusPanel::FocusWhenShown(Ref<Selectable> control) {
  while (control && !control->IsActiveAndEnabled()) co_await EndOfFrame();
  if (control) control->Select();
}

void AnimatedFocusPanel::Pulse() { GetComponent<Animator>()->SetTrigger(PulseTrigger); }

}  // namespace game
