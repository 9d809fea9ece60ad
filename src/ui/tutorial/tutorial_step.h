#pragma once

#include "ui/tutorial/tutorial_step_data.h"

namespace game {

/// Base class for steps that need more than the overlay. A TutorialStepTrigger of the kind `Custom` refers to the step.
class TutorialStep : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<TutorialStepData> Data;

  void Show(std::shared_ptr<TutorialStepData> data);
  virtual void Complete();  // sends a StepCompletedEvent to the step's entity
  virtual void Abandon();   // called when the tutorial has ended; a waiting step then calls `Release`

 protected:
  virtual void Begin() = 0;
  virtual void Release() {}  // undoes the step's changes to the menu
  bool IsWaiting() const { return isWaiting; }
  EntityId ItemId() const;  // item that the step explains

 private:
  bool isWaiting = false;
};

}  // namespace game
