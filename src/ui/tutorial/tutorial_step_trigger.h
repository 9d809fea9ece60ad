#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "ui/tutorial/tutorial_step_data.h"

namespace platform {
class Button;
class RectTransform;
}  // namespace platform

namespace game {

class StepCompletion;
class TutorialStep;

/// Any behaviour beside a trigger can hold its step back.
struct ITutorialStepCondition {
  virtual bool IsSatisfied(std::int64_t stepId) = 0;

 protected:
  ~ITutorialStepCondition() = default;
};

/// What activates a step, beside calls of Activate.
enum class StepActivation { Automatic, Click, AutomaticOrClick, Manual };
NAMES(StepActivation, Automatic, Click, AutomaticOrClick, Manual)

/// The place of one step of a tutorial in the menu, with all that the step shows but its text. It stands beside an
/// EntityBehaviour.
class TutorialStepTrigger : public Behaviour, public IComponent {
 public:
  std::int64_t Tutorial = 0, StepId = 0;
  StepActivation ActivationMode = StepActivation::Automatic;
  StepKind Kind = StepKind::ContinueOnClick;
  std::vector<Ref<GameObject>> Targets;  // raised above the dim layer
  Ref<RectTransform> Anchor;
  bool BlockInput = true;
  Ref<RectTransform> FrameTarget;
  Ref<platform::Button> Button;
  float ViewValue = 0;
  float PanelDelay = 0, ActivationDelay = 0;  // seconds
  Ref<StepCompletion> Completion;             // may be none
  Ref<TutorialStep> CustomStep;
  Ref<GameObject> MarkerPrefab;
  std::string IconKey;
  bool WideLayout = false;
  std::string KeptChild;  // of the menu's switcher; its other children are hidden when the step starts
  FIELDS(Behaviour, Tutorial, StepId, ActivationMode, Kind, Targets, Anchor, BlockInput, FrameTarget, Button, ViewValue,
         PanelDelay, ActivationDelay, Completion, CustomStep, MarkerPrefab, IconKey, WideLayout, KeptChild)
  bool Started = false;

  bool IsAutomatic() const {
    return ActivationMode == StepActivation::Automatic || ActivationMode == StepActivation::AutomaticOrClick;
  }
  bool CanActivate() const;
  void Activate();  // the player has reached its place; the flow decides whether the step starts
  void FireActivation();
  void StartStep(IEntity& step, int pageIndex, int pageCount);
  void Retire() { GetGameObject()->SetActive(false); }

  void Update() override;
};

/// To the entity of a trigger.
struct StepActivatedEvent : EcsEvent {};

}  // namespace game
