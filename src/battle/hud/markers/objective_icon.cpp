/*
 * Starts the icon's animations and runs the waiting callbacks when one ends.
 */
#include "battle/hud/markers/objective_icon.h"

#include "platform/animation/animator.h"

namespace game {

void StatusIconAnimator::Fire(std::string_view trigger) {
  remembered = trigger;
  if (GetGameObject()->ActiveInHierarchy()) GetComponent<Animator>()->SetTrigger(trigger);
}

void StatusIconAnimator::OnEnable() {
  // The copy keeps `Fire` from assigning `remembered` from a view of itself.
  if (!remembered.empty()) Fire(std::string(remembered));
}

void StatusIconAnimator::PlayThen(Callback done, std::string_view trigger) {
  whenDone.push_back(std::move(done));
  Fire(trigger);
}

void StatusIconAnimator::OnAnimationDone() {
  // The list is emptied first, so a callback can add new ones.
  for (const Callback& call : std::exchange(whenDone, {})) call();
}

}  // namespace game
