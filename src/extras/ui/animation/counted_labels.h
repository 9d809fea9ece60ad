#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace game {

class IEntity;

/// Counts the labels below it that have come in and gone out.
class LabelAnimationCounter : public Behaviour {
 public:
  static constexpr std::string_view EnterTrigger = "Enter", LeaveTrigger = "Leave", MarkTrigger = "Mark";

  FIELDS(Behaviour)
  int Entered = 0, Left = 0;
};

/// Comes in once and goes out once.
class CountedLabelAnimation : public Behaviour {
 public:
  FIELDS(Behaviour)
  bool Entered = false, Left = false;

  void Play();  // the next of the two steps
  void Undo();
  void OnDestroy() override { Undo(); }
};

/// The label of an entity that lives as long as it is shown: half a second after its end the entity is deleted.
class DelayedNotifyLabel : public Behaviour {
 public:
  FIELDS(Behaviour)
  bool Started = false;
  std::shared_ptr<IEntity> Target;

  void Enter();
  void EnterAndMark();
  void Leave();
  void Notify() { StartCoroutine(NotifyLater()); }

 private:
  Routine NotifyLater();
};

}  // namespace game
