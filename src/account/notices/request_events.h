#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// From the server, to the user: a request of another player.
struct RequestEvent : EcsEvent, SharedMarker {
  std::vector<EntityId> Ids;  // begins with the player who asks, ends with the party or room
  std::string Name;           // name of the player who asks
  FIELDS(EcsEvent, Ids, Name)
};
struct InviteEvent : RequestEvent {};      // invites the user into a party; `IsFirstKind` means this kind of request
struct RoomInviteEvent : RequestEvent {};  // invites the user into a battle room

/// From the server, to the user: a player has withdrawn a request.
struct RequestWithdrawnEvent : EcsEvent, SharedMarker {
  EntityId Asker = 0;
  FIELDS(EcsEvent, Asker)
};
struct PartyJoinedEvent : EcsEvent, SharedMarker {};  // closes the invitations to other parties

/// From the server, to the user: the answer of a player whom the user has invited.
struct InvitationAnsweredEvent : EcsEvent, SharedMarker {
  EntityId Player = 0;
  bool Accepted = false;
  FIELDS(EcsEvent, Player, Accepted)
};

/// To the user, and forwarded to the server.
struct RequestAnswerEvent : EcsEvent, SharedMarker {
  std::vector<EntityId> Ids;
  bool IsFirstKind = false, Accepted = false;
  FIELDS(EcsEvent, Ids, IsFirstKind, Accepted)
};

struct InvitePlayersEvent : EcsEvent, SharedMarker {  // invites players into the user's room
  std::vector<EntityId> Ids;
  FIELDS(EcsEvent, Ids)
};

struct PlayerPickerOpenEvent : EcsEvent {};  // sent by a button; lists the friends who can be invited

}  // namespace game
