#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the entity of another player whom the user has accepted as a friend.
struct AcceptedEntryMarker : PlainComponent {};

/// To the user: ends the waiting for another player's answer.
struct EntryCancelEvent : EcsEvent {
  std::shared_ptr<IEntity> Entity;
};

/// The list of the user's friends and requests.
class TimedEntryPanel : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  virtual void RemoveEntry(EntityId id, bool animate) {}
};

}  // namespace game
