#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/behaviour.h"

namespace game {

/// Runs an action after a delay, and shows whether the action is waiting or done. Starts when the object becomes
/// active.
class FollowUpSwap : public Behaviour, public IComponent {
 public:
  Ref<GameObject> First, Second;  // `First` is visible while the object is inactive, `Second` while it is active
  Ref<GameObject> Waiting, Done;
  float Delay = 5;  // seconds
  FIELDS(Behaviour, First, Second, Waiting, Done, Delay)
  EntityId SubjectId = 0;
  std::function<void()> Action;  // optional; runs after the delay
};

// To the entity of a FollowUpSwap.
struct FollowUpStartedEvent : EcsEvent {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};
struct FollowUpDueEvent : EcsEvent {};
struct FollowUpDecideFollowUpEvent : EcsEvent {};  // asks whether the user has money
struct FollowUpRefusedEvent : EcsEvent {};         // the user has no money in either currency

/// To the engine's shared target, if the user has money in one of the currencies.
struct FollowUpRequestedEvent : EcsEvent {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};

}  // namespace game
