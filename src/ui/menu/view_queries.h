#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/boxed.h"

namespace game {

/// Asks three questions at once; everybody who knows an answer adds it.
struct TriFlagQuery : EcsEvent {
  bool First = false, Second = false, Third = false;
  FIELDS(EcsEvent, First, Second, Third)
  void OrFirst(bool value) { First = First || value; }
  void OrSecond(bool value) { Second = Second || value; }
  void OrThird(bool value) { Third = Third || value; }
};

/// Asks everybody about an object, perhaps within another one.
struct MenuPairMessage : EcsEvent {
  MenuPairMessage(std::shared_ptr<IEntity> first, std::shared_ptr<IEntity> second)
      : First(std::move(first)), Second(std::move(second)) {}
  std::shared_ptr<IEntity> First, Second;
  // The answers.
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

/// Questions that a view asks the rest of the game. An unanswered one keeps its default.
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
