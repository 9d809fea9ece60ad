#pragma once

#include "framework/event.h"

namespace platform {
class Animator;
}

namespace game {

class IEntity;

/// Asks an entity whether its view should play the start animation.
struct AnimatorSubjectQuery : EcsEvent {
  bool Answer = false;
};

/// Restores the initial state of an animator when its object is reused.
class AnimatorResetter : public Behaviour {
 public:
  Ref<platform::Animator> Animator;
  std::string StartState = "Start", RestState = "Rest";
  FIELDS(Behaviour, Animator, StartState, RestState)
  bool Started = false;
  std::shared_ptr<IEntity> Subject;
  int StartHash, RestHash;  // hashes of the default state names

  AnimatorResetter();
  void PlayStart();
  void ResetState();
  bool QuerySubject() const;
};

}  // namespace game
