/*
 * Plays the start state of an animator, or returns it to its rest state for reuse, and records in
 * `Started` which was asked for last. Without an animator only that record changes.
 */
#include "ui/animation/animator_resetter.h"

#include <algorithm>

#include "framework/engine/event_dispatch.h"
#include "framework/entity.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "ui/animation/clips.h"

namespace game {

// The names are declared before the hashes, so they already hold their defaults here.
AnimatorResetter::AnimatorResetter()
    : StartHash(platform::Animator::StringToHash(StartState)), RestHash(platform::Animator::StringToHash(RestState)) {}

void AnimatorResetter::PlayStart() {
  Started = true;
  if (Animator) Animator->Play(StartHash);
}

void AnimatorResetter::ResetState() {
  Started = false;
  if (!Animator) return;
  Animator->Play(RestHash);
  const auto isShownFlag = [](const AnimatorParameter& parameter) { return parameter.Name == ShownFlag; };
  if (std::ranges::any_of(Animator->Parameters(), isShownFlag)) Animator->SetBool(ShownFlag, true);
}

bool AnimatorResetter::QuerySubject() const {
  return EventDispatch::ScheduleNew<AnimatorSubjectQuery>(Subject.get()).Answer;
}

}  // namespace game
