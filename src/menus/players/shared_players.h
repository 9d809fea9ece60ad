#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On the entity of a view that names other players. The server shares these players while a view needs them.
struct EntityIdComponent : PlainComponent {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};
struct EntityIdsComponent : PlainComponent {
  std::vector<EntityId> Ids;
  FIELDS(PlainComponent, Ids)
};

/// On the user: the ids of the views that need a player, by the id of the player.
struct EntityRequestsComponent : PlainComponent {
  OrderedMap<EntityId, OrderedSet<EntityId>> Requests;

  bool Add(EntityId id, EntityId requester);     // returns whether no other view needs the player yet
  bool Remove(EntityId id, EntityId requester);  // returns whether no view needs the player any more
};

// To the entity of the view that has asked for players.
struct RequestSatisfiedEvent : EcsEvent {};  // no request was needed: other views have already asked for the players
struct RequestAnsweredEvent : EcsEvent {};   // the server has answered the request

/// From the server, to the user: the players for the view with this id are shared now.
struct PlayersSharedEvent : EcsEvent, SharedMarker {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};

// On a view that has asked for one player, after a `RequestSatisfiedEvent` or a `RequestAnsweredEvent`.
struct SatisfiedIdComponent : EntityIdComponent {};
struct AnsweredIdComponent : EntityIdComponent {};

}  // namespace game
