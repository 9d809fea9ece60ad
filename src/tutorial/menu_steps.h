#pragma once

#include "tutorial/tutorial_steps.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

class AnimatedPanelGroup;
class ItemScreenNavigator;
class PointerHint;

// Steps of a tutorial that operate the menu for the player.

class GarageStep : public TutorialStep {
 protected:
  void Begin() override;
};

class ClickingStep : public TutorialStep {
 public:
  Ref<platform::Button> Pressed;
  FIELDS(TutorialStep, Pressed)

 protected:
  void Begin() override;
};

class ActivatingStep : public TutorialStep {
 protected:
  void Begin() override;
};

class SecondListStep : public TutorialStep {
 public:
  Ref<ItemScreenNavigator> Navigator;
  FIELDS(TutorialStep, Navigator)

 protected:
  void Begin() override;
};

/// Sends a question about the step's item to all systems. Completes at once, whatever the answer is.
class QueryStep : public TutorialStep {
 protected:
  void Begin() override;
};

/// Shows the text of a `HookedStep` until `Finish` is called.
class StepPrompt : public Behaviour {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)
  std::function<void()> OnDone;
  void Finish();
};

/// Sends a question to all systems. The answer can be a `StepPrompt`, which shows the step's text and ends the step.
class HookedStep : public TutorialStep {
 public:
  bool AsksAboutItem = false;  // true if the question names the step's item
  int Count = 0;               // copied to the question
  FIELDS(TutorialStep, AsksAboutItem, Count)

 protected:
  void Begin() override;
};

/// Finds a selector in the menu, and gives it to a later step.
class SelectorStep : public TutorialStep {
 public:
  Ref<GameObject> Screen;
  Ref<CarouselSelectStep> Receiver;
  FIELDS(TutorialStep, Screen, Receiver)

 protected:
  void Begin() override;
};

/// Shows the step's text in the menu's hint bubble until the player clicks elsewhere. The menu is not locked.
class HintStep : public TutorialStep {
 public:
  static inline PerRun<int> ClosedIn;  // frame in which the last hint was closed

  void LateUpdate() override;
  void OnDisable() override;

 protected:
  void Begin() override;
  void Release() override;

 private:
  Ref<PointerHint> hint;
};

/// Prevents a hint while a window is open. Also prevents a hint in the frame in which another one was closed, because
/// the player's click may open another screen.
class HintPause : public Behaviour, public ITutorialStepCondition {
 public:
  FIELDS(Behaviour)
  bool IsSatisfied(std::int64_t stepId) override;
};

class HidePanelsStep : public TutorialStep {
 public:
  Ref<AnimatedPanelGroup> Panels;
  FIELDS(TutorialStep, Panels)

 protected:
  void Begin() override;
};

class ShowPanelStep : public TutorialStep {
 public:
  Ref<AnimatedPanelGroup> Panels;
  int Index = 0;
  FIELDS(TutorialStep, Panels, Index)

 protected:
  void Begin() override;
};

/// Opens the second tab of the store, after a `ScreenReopenedEvent` from the menu.
class StoreTabStep : public TutorialStep {
 public:
  void OnScreenReopened();

 protected:
  void Begin() override {}
};

/// Prevents the trigger on the same object from starting while the store is open.
class OutsideStoreCondition : public Behaviour, public ITutorialStepCondition {
 public:
  FIELDS(Behaviour)
  bool IsSatisfied(std::int64_t stepId) override;
};

}  // namespace game
