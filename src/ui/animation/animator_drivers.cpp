/*
 * Plays animator states by hash, sets flags and fires triggers. CountedLabelAnimation also adds
 * each of its steps to the totals of the counter above it, and its own flags record what it has
 * added so that this can be taken back. DelayedNotifyLabel adds its entry to the same totals, and
 * its end leads to the deletion of its entity.
 */
#include "ui/animation/animator_drivers.h"

#include <algorithm>

#include "framework/engine/event_dispatch.h"
#include "framework/entity.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "services/boot/engine_access.h"
#include "ui/animation/clips.h"

namespace game {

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
  // The parameter is searched for by name first, so a controller without this flag is left alone.
  if (std::ranges::any_of(Animator->Parameters(), isShownFlag)) Animator->SetBool(ShownFlag, true);
}

bool AnimatorResetter::QuerySubject() const {
  return EventDispatch::ScheduleNew<AnimatorSubjectQuery>(Subject.get()).Answer;
}

void AnimatorBoolOnEnable::Set(bool value) {
  if (Animator && !Parameter.empty()) Animator->SetBool(Parameter, value);
}

void AnimatorBoolSetter::SetOn() { GetComponent<Animator>()->SetBool(ShownFlag, true); }
void AnimatorBoolSetter::SetOff() { GetComponent<Animator>()->SetBool(ShownFlag, false); }
void AnimatorTriggerA::Fire() { GetComponent<Animator>()->SetTrigger(ShowTrigger); }
void AnimatorTriggerB::Fire() { GetComponent<Animator>()->SetTrigger(HideTrigger); }

void CountedLabelAnimation::Play() {
  if (!Entered) {
    GetComponent<Animator>()->SetTrigger(LabelAnimationCounter::EnterTrigger);
    ++GetComponentInParent<LabelAnimationCounter>()->Entered;
    Entered = true;
  } else if (!Left) {
    GetComponent<Animator>()->SetTrigger(LabelAnimationCounter::LeaveTrigger);
    ++GetComponentInParent<LabelAnimationCounter>()->Left;
    Left = true;
  }
}

// Each flag is cleared as it is read, so OnDestroy after an earlier undo subtracts nothing more.
// Two plays raise both totals by 1; undoing lowers both by 1, and the next play enters again.
void CountedLabelAnimation::Undo() {
  auto counter = GetComponentInParent<LabelAnimationCounter>();
  if (!counter) return;
  if (std::exchange(Entered, false)) --counter->Entered;
  if (std::exchange(Left, false)) --counter->Left;
}

void DelayedNotifyLabel::Enter() {
  if (Started) return;
  GetComponent<Animator>()->SetTrigger(LabelAnimationCounter::EnterTrigger);
  ++GetComponentInParent<LabelAnimationCounter>()->Entered;
}

void DelayedNotifyLabel::EnterAndMark() {
  GetComponent<Animator>()->SetTrigger(LabelAnimationCounter::MarkTrigger);
  // Enter returns at once when `Started` is set, so it has to run before the flag changes.
  Enter();
  Started = true;
}

void DelayedNotifyLabel::Leave() {
  GetComponent<Animator>()->SetTrigger(LabelAnimationCounter::LeaveTrigger);
  Notify();
}

Routine DelayedNotifyLabel::NotifyLater() {
  co_await Seconds(0.5f);
  // The entity may have been deleted during the wait, hence the check. The local copy keeps the
  // object in memory through the call.
  if (auto target = Target; target && target->IsAlive()) EngineAccess::DeleteEntity(*target);
  SetEnabled(false);
}

}  // namespace game
