#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/behaviour.h"

namespace game {

/// Something that takes a while: it begins when this is shown, on an object with an entity of its own.
class FollowUpSwap : public Behaviour, public IComponent {
 public:
  Ref<GameObject> First, Second;  // before and after the beginning
  Ref<GameObject> Waiting, Done;
  float Delay = 5;  // seconds
  FIELDS(Behaviour, First, Second, Waiting, Done, Delay)
  EntityId SubjectId = 0;
  std::function<void()> Action;  // at the end; may be none
};

// To the entity of the swap.
struct FollowUpStartedEvent : EcsEvent {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};
struct FollowUpDueEvent : EcsEvent {};
struct FollowUpDecideFollowUpEvent : EcsEvent {};
struct FollowUpRefusedEvent : EcsEvent {};  // the user has nothing of either currency

/// To everybody, when the user can afford it.
struct FollowUpRequestedEvent : EcsEvent {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};

}  // namespace game
