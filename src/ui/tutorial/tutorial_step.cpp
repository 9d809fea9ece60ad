/*
 * Runs a custom step from Show to Complete, which reports the end, or to Abandon, which undoes a
 * step that still waits.
 */
#include "ui/tutorial/tutorial_step.h"

#include "services/boot/engine_access.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

void TutorialStep::Show(std::shared_ptr<TutorialStepData> data) {
  Data = std::move(data);
  // Set before Begin, so that a step can complete inside Begin.
  isWaiting = true;
  Begin();
}

void TutorialStep::Complete() {
  // Cleared first, so an Abandon that follows does not call Release.
  isWaiting = false;
  EngineAccess::SendEventToOwnEntity<StepCompletedEvent>(Data->Entity);
  if (auto overlay = TutorialOverlay::Instance()) overlay->HideIfShowing(*Data);
}

void TutorialStep::Abandon() {
  CancelInvoke();
  if (!std::exchange(isWaiting, false)) return;
  StopAllCoroutines();
  Release();
}

EntityId TutorialStep::ItemId() const { return Data->Entity->GetComponentOf<StepItemComponent>().ItemId; }

}  // namespace game
