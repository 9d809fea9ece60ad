/*
 * Starts a step by sending StepActivatedEvent to the entity of its own object, directly, after a
 * delay or on a mouse click. Activate tests the optional condition; FireActivation later rechecks
 * only Started.
 */
#include "tutorial/tutorial_step_trigger.h"

#include "framework/scene/entity_behaviour.h"
#include "platform/machine/input.h"
#include "services/boot/engine_access.h"

namespace game {

bool TutorialStepTrigger::CanActivate() const {
  auto condition = GetComponent<ITutorialStepCondition>();
  return !condition || condition->IsSatisfied(StepId);
}

void TutorialStepTrigger::Activate() {
  if (!CanActivate() || Started) return;
  if (ActivationDelay != 0) return InvokeAfter(ActivationDelay, &TutorialStepTrigger::FireActivation);
  FireActivation();
}

void TutorialStepTrigger::FireActivation() {
  if (!Started) EngineAccess::SendEventToBoundEntity<StepActivatedEvent>(GetComponent<EntityBehaviour>()->Entity);
}

void TutorialStepTrigger::Update() {
  const bool takesClicks =
      ActivationMode == StepActivation::Click || ActivationMode == StepActivation::AutomaticOrClick;
  if (!takesClicks || !Input::GetMouseButtonDown(0)) return;
  // A click replaces a pending delayed start: with the call cancelled and the delay zeroed,
  // Activate can fire at once.
  CancelInvoke();
  ActivationDelay = 0;
  Activate();
}

}  // namespace game
