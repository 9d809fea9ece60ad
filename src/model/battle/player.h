#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On the entity of a player.

struct NameComponent : PlainComponent, SharedMarker {
  std::string Name;
  FIELDS(PlainComponent, Name)
};
struct IconComponent : PlainComponent, SharedMarker {
  int Number = 0;  // icon next to the name
  FIELDS(PlainComponent, Number)
};
struct LocalPlayerComponent : PlainComponent, SharedMarker {};  // the player of this client

/// To the player whose vehicle was destroyed.
struct PlayerKilledEvent : EcsEvent, SharedMarker {
  std::shared_ptr<IEntity> Receiver;  // the player who has destroyed the vehicle
  std::shared_ptr<IEntity> Entity;    // the destroyed vehicle
  FIELDS(EcsEvent, Receiver, Entity)
};

}  // namespace game
