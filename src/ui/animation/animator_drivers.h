#pragma once

#include "framework/event.h"
#include "framework/node.h"

namespace platform {
class Animator;
}  // namespace platform

namespace game {

class IEntity;

/// Asks an entity whether the view of it starts with its animation.
struct AnimatorSubjectQuery : EcsEvent {
  bool Answer = false;
};

/// Puts an animator into a known state when its object is used again.
class AnimatorResetter : public Behaviour {
 public:
  Ref<platform::Animator> Animator;
  std::string StartState = "Start", RestState = "Rest";
  FIELDS(Behaviour, Animator, StartState, RestState)
  bool Started = false;
  std::shared_ptr<IEntity> Subject;
  int StartHash, RestHash;  // of the names above as they stand there

  AnimatorResetter();
  void PlayStart();
  void ResetState();
  bool QuerySubject() const;
};

/// Holds a flag of an animator while it is enabled.
class AnimatorBoolOnEnable : public Behaviour {
 public:
  Ref<platform::Animator> Animator;
  std::string Parameter;
  FIELDS(Behaviour, Animator, Parameter)

  void OnEnable() override { Set(true); }
  void OnDisable() override { Set(false); }

 private:
  void Set(bool value);
};

// For buttons and clips; these drive the animator beside them.

class AnimatorBoolSetter : public Behaviour {
 public:
  FIELDS(Behaviour)

  void SetOn();
  void SetOff();
};

class AnimatorTriggerA : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Fire();  // shows
};

class AnimatorTriggerB : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Fire();  // hides
};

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
