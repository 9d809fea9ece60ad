/*
 * Plays label animations and keeps the totals in the counter above the labels up to date. Each
 * label remembers in its own flags what it has added, so that Undo can take back exactly that. The
 * entity label only adds to the entered total, and on leaving it starts a delayed removal.
 */
#include "extras/ui/animation/counted_labels.h"

#include "platform/animation/animator.h"
#include "services/boot/engine_access.h"

namespace game {

// The flags form a sequence: the first call enters, the second leaves, and further calls do
// nothing.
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

void CountedLabelAnimation::Undo() {
  auto counter = GetComponentInParent<LabelAnimationCounter>();
  // Undo also runs on destruction, when the counter above may no longer be found.
  if (!counter) return;
  // Clearing each flag while reading it means that a second Undo subtracts nothing. A label that
  // has entered but not left lowers only the first total.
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
  // Enter has to run before Started is set, because it returns at once when the flag is true.
  Enter();
  Started = true;
}

void DelayedNotifyLabel::Leave() {
  GetComponent<Animator>()->SetTrigger(LabelAnimationCounter::LeaveTrigger);
  Notify();
}

Routine DelayedNotifyLabel::NotifyLater() {
  co_await Seconds(0.5f);
  // The entity may have died during the wait, so only a living one is deleted. The label disables
  // itself in either case.
  if (auto target = Target; target && target->IsAlive()) EngineAccess::DeleteEntity(*target);
  SetEnabled(false);
}

}  // namespace game
