#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// From the server, on the user: another player asks for something.
struct RequestEvent : EcsEvent, SharedMarker {
  std::vector<EntityId> Ids;  // the asker first, what he invites to last
  std::string Name;           // the asker's
  FIELDS(EcsEvent, Ids, Name)
};
struct InviteEvent : RequestEvent {};      // into his party: the first kind
struct RoomInviteEvent : RequestEvent {};  // into a battle room

/// The same for a request that is no longer open.
struct RequestWithdrawnEvent : EcsEvent, SharedMarker {
  EntityId Asker = 0;
  FIELDS(EcsEvent, Asker)
};
struct PartyJoinedEvent : EcsEvent, SharedMarker {};  // no other party can have the user now

/// From the server, on the user: what a player whom the user has invited says.
struct InvitationAnsweredEvent : EcsEvent, SharedMarker {
  EntityId Player = 0;
  bool Accepted = false;
  FIELDS(EcsEvent, Player, Accepted)
};

/// To the server, on the user.
struct RequestAnswerEvent : EcsEvent, SharedMarker {
  std::vector<EntityId> Ids;
  bool IsFirstKind = false, Accepted = false;
  FIELDS(EcsEvent, Ids, IsFirstKind, Accepted)
};

struct InvitePlayersEvent : EcsEvent, SharedMarker {  // into the user's room
  std::vector<EntityId> Ids;
  FIELDS(EcsEvent, Ids)
};

struct PlayerPickerOpenEvent : EcsEvent {};  // a button that leads to the friends who can be invited

}  // namespace game
