/*
 * Starts animator triggers for HUD notices and for a status icon, whose last trigger is kept and
 * fired again on each enabling until ClearTrigger.
 */
#include "battle/hud/messages/notices.h"

#include "platform/ui/canvas_group.h"
#include "ui/animation/clips.h"

namespace game {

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

void StatusIconAnimator::Fire(std::string_view trigger) {
  remembered = trigger;
  if (GetGameObject()->ActiveInHierarchy()) GetComponent<Animator>()->SetTrigger(trigger);
}

void StatusIconAnimator::OnEnable() {
  // Passes a copy, because Fire assigns to `remembered` while it still reads its argument.
  if (!remembered.empty()) Fire(std::string(remembered));
}

void StatusIconAnimator::PlayThen(Callback done, std::string_view trigger) {
  whenDone.push_back(std::move(done));
  Fire(trigger);
}

void StatusIconAnimator::OnAnimationDone() {
  // Empties the list before the calls run, so a callback that asks for another animation adds to
  // the new list and not to the one being walked.
  for (const Callback& call : std::exchange(whenDone, {})) call();
}

}  // namespace game
