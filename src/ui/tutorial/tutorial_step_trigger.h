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

/// Implemented by behaviours on a trigger's object that can delay the step.
struct ITutorialStepCondition {
  virtual bool IsSatisfied(std::int64_t stepId) = 0;

 protected:
  ~ITutorialStepCondition() = default;
};

/// Says what activates a step. Code can always call `Activate`.
enum class StepActivation { Automatic, Click, AutomaticOrClick, Manual };
NAMES(StepActivation, Automatic, Click, AutomaticOrClick, Manual)

/// Places a step of a tutorial in the menu. Defines everything that the step shows except its text. Needs an
/// EntityBehaviour on the same object.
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
  Ref<StepCompletion> Completion;             // optional
  Ref<TutorialStep> CustomStep;
  Ref<GameObject> MarkerPrefab;
  std::string IconKey;
  bool WideLayout = false;
  std::string KeptChild;  // when the step starts, the menu's ChildSwitcher hides all children except this one
  FIELDS(Behaviour, Tutorial, StepId, ActivationMode, Kind, Targets, Anchor, BlockInput, FrameTarget, Button, ViewValue,
         PanelDelay, ActivationDelay, Completion, CustomStep, MarkerPrefab, IconKey, WideLayout, KeptChild)
  bool Started = false;

  bool IsAutomatic() const {
    return ActivationMode == StepActivation::Automatic || ActivationMode == StepActivation::AutomaticOrClick;
  }
  bool CanActivate() const;
  void Activate();  // asks the tutorial flow to start the step
  void FireActivation();
  void StartStep(IEntity& step, int pageIndex, int pageCount);
  void Retire() { GetGameObject()->SetActive(false); }

  void Update() override;
};

/// To the entity of a trigger.
struct StepActivatedEvent : EcsEvent {};

}  // namespace game
