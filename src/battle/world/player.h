#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On players.

struct NameComponent : PlainComponent, SharedMarker {
  std::string Name;
  FIELDS(PlainComponent, Name)
};
struct IconComponent : PlainComponent, SharedMarker {
  int Number = 0;  // beside the name
  FIELDS(PlainComponent, Number)
};
struct LocalPlayerComponent : PlainComponent, SharedMarker {};  // the person at this machine

/// To the player whose vehicle was destroyed.
struct PlayerKilledEvent : EcsEvent, SharedMarker {
  std::shared_ptr<IEntity> Receiver;  // the player who did it
  std::shared_ptr<IEntity> Entity;    // the vehicle
  FIELDS(EcsEvent, Receiver, Entity)
};

}  // namespace game
