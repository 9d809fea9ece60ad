#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/boxed.h"

namespace game {

/// Asks three yes-or-no questions, whose meaning depends on the target. Each handler can answer them with yes.
struct TriFlagQuery : EcsEvent {
  bool First = false, Second = false, Third = false;
  FIELDS(EcsEvent, First, Second, Third)
  void OrFirst(bool value) { First = First || value; }
  void OrSecond(bool value) { Second = Second || value; }
  void OrThird(bool value) { Third = Third || value; }
};

/// Asks all systems about the entity `First`. `Second` is an optional context.
struct MenuPairMessage : EcsEvent {
  MenuPairMessage(std::shared_ptr<IEntity> first, std::shared_ptr<IEntity> second)
      : First(std::move(first)), Second(std::move(second)) {}
  std::shared_ptr<IEntity> First, Second;
  /// The handlers fill in the answers.
  int Count = 0;
  bool IsTaken = false, IsMarked = false;
  Boxed Object;
};
struct CountQuery : EcsEvent {
  EntityId Id = 0;
  std::shared_ptr<IEntity> Context;
  int Count = 0;  // the answer
};
struct AlternateCountQuery : CountQuery {};
struct AllowQuery : EcsEvent {
  EntityId Id = 0;
  int First = 0, Second = 0;
  bool IsAllowed = false;  // the answer
};

/// Sends the questions of a view to all systems. An unanswered question keeps its default answer.
class BusQueries : public Behaviour {
 public:
  int Value = 0, SecondValue = 0;
  FIELDS(Behaviour, Value, SecondValue)
  std::shared_ptr<IEntity> Context;

  bool HasSeveral(const std::shared_ptr<IEntity>& object) const;
  bool IsCurrent(const std::shared_ptr<IEntity>& object) const;
  bool IsAvailable(const std::shared_ptr<IEntity>& object) const;
  int CountFor(EntityId id) const;
  int CountForAlt(EntityId id) const;
  bool Allows(EntityId id) const;
};

}  // namespace game
