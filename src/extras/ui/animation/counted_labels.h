#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace game {

class IEntity;

/// Counts the labels below it that have started to fade in and to fade out.
class LabelAnimationCounter : public Behaviour {
 public:
  static constexpr std::string_view EnterTrigger = "Enter", LeaveTrigger = "Leave", MarkTrigger = "Mark";

  FIELDS(Behaviour)
  int Entered = 0, Left = 0;
};

/// A label that fades in once and fades out once.
class CountedLabelAnimation : public Behaviour {
 public:
  FIELDS(Behaviour)
  bool Entered = false, Left = false;

  void Play();  // fades the label in at the first call, and out at the second
  void Undo();
  void OnDestroy() override { Undo(); }
};

/// The label of an entity. `Leave` hides the label, and deletes the entity half a second later.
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
