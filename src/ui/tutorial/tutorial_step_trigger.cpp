/*
 * Turns a trigger in the menu into a running step in two stages. Activate checks the conditions
 * and sends an event to the trigger's own entity; StartStep then receives the step's entity,
 * builds the data and hands it to the overlay or to the custom step. Started blocks both stages
 * once the step has begun.
 */
#include "ui/tutorial/tutorial_step_trigger.h"

#include <algorithm>

#include "framework/scene/entity_behaviour.h"
#include "platform/machine/input.h"
#include "services/boot/engine_access.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_overlay.h"
#include "ui/tutorial/tutorial_panels.h"
#include "ui/tutorial/tutorial_step.h"

namespace game {

// Without any conditions on the object, the result is true.
bool TutorialStepTrigger::CanActivate() const {
  return std::ranges::all_of(GetComponents<ITutorialStepCondition>(),
                             [this](auto& condition) { return condition->IsSatisfied(StepId); });
}

void TutorialStepTrigger::Activate() {
  if (!CanActivate() || Started) return;
  if (ActivationDelay != 0) return InvokeAfter(ActivationDelay, &TutorialStepTrigger::FireActivation);
  FireActivation();
}

void TutorialStepTrigger::FireActivation() {
  // Checked again because the step can start during ActivationDelay.
  if (!Started) EngineAccess::SendEventToBoundEntity<StepActivatedEvent>(GetComponent<EntityBehaviour>()->Entity);
}

void TutorialStepTrigger::StartStep(IEntity& step, int pageIndex, int pageCount) {
  if (std::exchange(Started, true)) return;
  // Without this component, neither hull nor turret is marked.
  auto* tags = step.TryGetComponentOf<StepTagsComponent>();
  auto data = std::make_shared<TutorialStepData>(TutorialStepData{
      .Kind = Kind,
      .Entity = step.Share(),
      .Button = Button,
      .Anchor = Anchor,
      .Delay = PanelDelay,
      .Text = step.GetComponentOf<TutorialStepComponent>().Text,
      .IconKey = IconKey,
      .ViewValue = ViewValue,
      .MarksHull = tags && tags->MarksHull,
      .MarksTurret = tags && tags->MarksTurret,
      .MarkerPrefab = MarkerPrefab,
      .ContinueOnClick = Kind == StepKind::ContinueOnClick || Kind == StepKind::SceneView,
      .PageIndex = pageIndex,
      .PageCount = pageCount,
      .WideLayout = WideLayout,
  });
  switch (Kind) {
    case StepKind::ContinueOnClick:
    case StepKind::WaitForButton:
      TutorialOverlay::Instance()->Show(data, BlockInput, Targets, FrameTarget);
      break;
    case StepKind::SceneView:
      TutorialOverlay::Instance()->Show(data, BlockInput, Targets);
      break;
    case StepKind::Custom:
      CustomStep->Show(data);
      break;
  }
  // Must come after the step is shown, because Begin can complete at once and hide the overlay.
  if (Completion) Completion->Begin(step);
}

void TutorialStepTrigger::Update() {
  const bool takesClicks =
      ActivationMode == StepActivation::Click || ActivationMode == StepActivation::AutomaticOrClick;
  if (!takesClicks || !Input::GetMouseButtonDown(0)) return;
  // A click replaces the wait: with a delay of 3 seconds, a click after 1 second activates the
  // step immediately if its conditions hold.
  CancelInvoke();
  ActivationDelay = 0;
  Activate();
}

}  // namespace game
