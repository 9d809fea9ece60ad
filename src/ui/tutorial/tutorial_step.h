#pragma once

#include "ui/tutorial/tutorial_step_data.h"

namespace game {

/// A step that does more than the overlay can by itself. A trigger of the kind `Custom` names it.
class TutorialStep : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<TutorialStepData> Data;

  void Show(std::shared_ptr<TutorialStepData> data);
  virtual void Complete();  // tells the step's entity
  virtual void Abandon();   // the tutorial is over: a step that still waits lets the menu go

 protected:
  virtual void Begin() = 0;
  virtual void Release() {}  // undoes what it did to the menu
  bool IsWaiting() const { return isWaiting; }
  EntityId ItemId() const;  // that the step is about

 private:
  bool isWaiting = false;
};

}  // namespace game
