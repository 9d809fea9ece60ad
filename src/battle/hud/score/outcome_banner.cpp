#include "battle/hud/score/outcome_banner.h"

#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/clips.h"

namespace game {

void OutcomeBanner::ShowResult(int result, const LocalizedKey& text) {
  Label->SetColor(At(Colors, result));
  Label->SetContent(text.Text());
  Reveal(*this);
}

void OutcomeBanner::Reveal(const Component& component) {
  component.GetGameObject()->SetActive(true);
  component.GetComponent<CanvasGroup>()->Alpha = 0;
  component.GetComponent<Animator>()->SetTrigger(ShowTrigger);
}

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
