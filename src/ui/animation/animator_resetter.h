#pragma once

#include "framework/event.h"

namespace platform {
class Animator;
}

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

}  // namespace game
