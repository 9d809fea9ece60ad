#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// A view that names other players has one of these; the server shares the players as long as some view does.
struct EntityIdComponent : PlainComponent {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};
struct EntityIdsComponent : PlainComponent {
  std::vector<EntityId> Ids;
  FIELDS(PlainComponent, Ids)
};

/// On the user: who asks for which player.
struct EntityRequestsComponent : PlainComponent {
  OrderedMap<EntityId, OrderedSet<EntityId>> Requests;

  bool Add(EntityId id, EntityId requester);     // whether he is the first
  bool Remove(EntityId id, EntityId requester);  // whether nobody is left
};

// To a requester.
struct RequestSatisfiedEvent : EcsEvent {};  // somebody has asked before
struct RequestAnsweredEvent : EcsEvent {};

/// From the server, to the user: the players of this requester are there.
struct PlayersSharedEvent : EcsEvent, SharedMarker {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};

// On a requester of one player, for the two answers.
struct SatisfiedIdComponent : EntityIdComponent {};
struct AnsweredIdComponent : EntityIdComponent {};

}  // namespace game
