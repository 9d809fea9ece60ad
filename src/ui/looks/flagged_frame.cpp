/*
 * Passes a flag to the animator beside the view, tints the frame, and hides the parts together
 * with the frame.
 */
#include "ui/looks/flagged_frame.h"

#include "platform/animation/animator.h"
#include "platform/ui/graphic.h"

namespace game {

void AnimatorFlagView::SetFlag(bool value) { GetComponent<Animator>()->SetBool(FlagParameter, value); }
void AnimatorFlagView::SetHighlight(bool value) { Frame->SetColor(value ? HighlightColor : Color::White); }
void AnimatorFlagView::HideAll() {
  // The badge is not in this list, so it keeps its own state.
  for (auto& part : {Part1, Part2, Part3, Part4, Part5, Frame->GetGameObject()}) part->SetActive(false);
}

}  // namespace game
