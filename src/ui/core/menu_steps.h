#pragma once

#include "tutorial/tutorial_steps.h"

namespace platform {
class Button;
}

namespace game {

class ItemScreenNavigator;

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
