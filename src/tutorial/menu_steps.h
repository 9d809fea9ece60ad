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

// Steps of a tutorial that work the menu in the player's place.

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

/// Asks everybody about its item; whatever is answered, it is done.
class QueryStep : public TutorialStep {
 protected:
  void Begin() override;
};

/// What the answer to a `HookedStep` shows until the player is done with it.
class StepPrompt : public Behaviour {
 public:
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)
  std::function<void()> OnDone;
  void Finish();
};

/// Asks everybody; who answers with a `StepPrompt` shows the step's text and ends the step.
class HookedStep : public TutorialStep {
 public:
  bool AsksAboutItem = false;  // otherwise about nothing in particular
  int Count = 0;               // travels with the question
  FIELDS(TutorialStep, AsksAboutItem, Count)

 protected:
  void Begin() override;
};

/// Gives a later step the selector that it finds in the menu.
class SelectorStep : public TutorialStep {
 public:
  Ref<GameObject> Screen;
  Ref<CarouselSelectStep> Receiver;
  FIELDS(TutorialStep, Screen, Receiver)

 protected:
  void Begin() override;
};

/// Says its text in the bubble of the menu's hint until the player clicks elsewhere. Nothing is locked meanwhile.
class HintStep : public TutorialStep {
 public:
  void LateUpdate() override;
  void OnDisable() override;

 protected:
  void Begin() override;
  void Release() override;

 private:
  Ref<PointerHint> hint;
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

/// Waits until the menu has reopened its screen, and leads on to the second tab of the store.
class StoreTabStep : public TutorialStep {
 public:
  void OnScreenReopened();

 protected:
  void Begin() override {}
};

/// Holds the trigger beside it back while the store is open.
class OutsideStoreCondition : public Behaviour, public ITutorialStepCondition {
 public:
  FIELDS(Behaviour)
  bool IsSatisfied(std::int64_t stepId) override;
};

}  // namespace game
