#pragma once

#include "ui/tutorial/tutorial_step.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {

class SnapItemSelector;

class InstantStep : public TutorialStep {
 protected:
  void Begin() override { Complete(); }
};

/// Shows the dialog on its object until the server has answered. The object needs an `EntityBehaviour`.
class AnswerStep : public TutorialStep, public IComponent {
 public:
  bool CompleteOnAnswer = false;  // if false, the step's panel appears after the answer, and a click ends the step
  FIELDS(TutorialStep, CompleteOnAnswer)
  std::int64_t StepKey() const;
  void OnAnswerAccepted();
  void OnAnswerRejected() { OnAnswerAccepted(); }

 protected:
  void Begin() override;
  void Release() override { GetGameObject()->SetActive(false); }
};

/// Highlights one object for a second.
class TimedHighlightStep : public TutorialStep {
 public:
  static constexpr float Duration = 1;
  Ref<RectTransform> Anchor;
  Ref<Component> Target;
  FIELDS(TutorialStep, Anchor, Target)

 protected:
  void Begin() override;
};

/// Highlights one object for a second, unless the player already owns the step's item.
class ConditionalHighlightStep : public TimedHighlightStep {
 protected:
  void Begin() override;
};

/// Hides the menu and shows the player's vehicle behind it, until a click.
class ViewStep : public TutorialStep {
 public:
  Ref<RectTransform> Anchor;
  float ViewValue = 0;
  Ref<GameObject> MarkerPrefab;
  bool BlockInput = false;
  FIELDS(TutorialStep, Anchor, ViewValue, MarkerPrefab, BlockInput)

 protected:
  void Begin() override;
};

/// Opens the first tab of the store, and activates the object of this step.
class HomeTabStep : public TutorialStep {
 protected:
  void Begin() override;
};

class MessageStep : public TutorialStep {
 protected:
  void Begin() override;
};

class NoticeStep : public TutorialStep {
 protected:
  void Begin() override;
};

/// Activates the object of this step. Buttons on the object lead back to the step's panel.
class PanelReturnStep : public TutorialStep {
 public:
  void ReturnToPanel();
  void ReturnToPanelAgain() { ReturnToPanel(); }

 protected:
  void Begin() override { GetGameObject()->SetActive(true); }
};

/// Moves a selector to the step's item.
class CarouselSelectStep : public TutorialStep {
 public:
  Ref<SnapItemSelector> Selector;
  FIELDS(TutorialStep, Selector)
  void Update() override;

 protected:
  void Begin() override;
  void Release() override;

 private:
  bool IsItemSelected() const;
};

/// Prevents the trigger on the same object from starting unless a certain weapon is mounted.
class StepStateCondition : public Behaviour, public ITutorialStepCondition {
 public:
  std::int64_t ExpectedValue = 0;
  FIELDS(Behaviour, ExpectedValue)
  bool IsSatisfied(std::int64_t stepId) override;
};

class GameObjectCallback : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::function<void(const Ref<GameObject>&)> Callback;
  void Fire() {
    if (Callback) Callback(GetGameObject());
  }
};

/// Activates the trigger on the same object after a delay.
class DelayedTutorialTrigger : public Behaviour {
 public:
  float Delay = 60;  // seconds
  FIELDS(Behaviour, Delay)
  bool Fired = false;
  void Restart() { elapsed = 0; }
  void Update() override;

 private:
  float elapsed = 0;
};

}  // namespace game
