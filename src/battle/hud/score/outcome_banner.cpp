/*
 * Sets the text of a banner or notice, activates its object and triggers the animation that fades
 * it in. The banner remembers its result, so that Refresh can apply new colours or texts without
 * starting the animation again.
 */
#include "battle/hud/score/outcome_banner.h"

#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/clips.h"

namespace game {

void OutcomeBanner::ShowResult(int result) {
  shown = result;
  Refresh();
  Reveal(*this);
}

void OutcomeBanner::Refresh() const {
  // Tests whether a result was set, not its value, so a draw (0) is still shown. `Colors` needs an
  // entry for each result.
  if (!shown) return;
  Label->SetColor(At(Colors, *shown));
  Label->SetContent((*shown == 0 ? ResultKey0 : *shown == 1 ? ResultKey1 : ResultKey2).Text());
}

void OutcomeBanner::Reveal(const Component& component) {
  component.GetGameObject()->SetActive(true);
  // Starts transparent, so that the object does not flash before the animation takes over.
  component.GetComponent<CanvasGroup>()->Alpha = 0;
  component.GetComponent<Animator>()->SetTrigger(ShowTrigger);
}

// The refresh comes first because it can supply the text that is read next.
void FadeInNotice::ShowFirstText() {
  RefreshIfMissing();
  Show(FirstText);
}
void FadeInNotice::ShowSecondText() {
  RefreshIfMissing();
  Show(SecondText);
}
void FadeInNotice::Show(std::string_view text) {
  Label->SetContent(text);
  GetGameObject()->SetActive(true);
  GetComponent<CanvasGroup>()->Alpha = 0;
  GetComponent<Animator>()->SetTrigger(ShowTrigger);
}

}  // namespace game
