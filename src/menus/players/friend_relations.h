#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

// On the entity of another player: the player's relation to the user.
struct AcceptedEntryMarker : PlainComponent {};  // a friend
struct PendingEntryMarker : PlainComponent {};   // has asked the user to be a friend
struct AwaitingEntryMarker : PlainComponent {};  // has not answered the user's friend request yet

/// On the user: the ids of all players with an `AcceptedEntryMarker`, `PendingEntryMarker` or `AwaitingEntryMarker`.
struct EntryListsComponent : PlainComponent {
  OrderedSet<EntityId> AcceptedIds, PendingIds, AwaitingIds;
  FIELDS(PlainComponent, AcceptedIds, PendingIds, AwaitingIds)

  bool Lists(EntityId id) const {
    return AcceptedIds.Contains(id) || PendingIds.Contains(id) || AwaitingIds.Contains(id);
  }
  std::string ToString() const;
};

// From the server, to the user.
struct EntryListsLoadedEvent : EcsEvent, SharedMarker {
  OrderedSet<EntityId> AcceptedIds, PendingIds, AwaitingIds;
  FIELDS(EcsEvent, AcceptedIds, PendingIds, AwaitingIds)
};
struct EntryIdEvent : EcsEvent, SharedMarker {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};
struct AcceptedIdAddedEvent : EntryIdEvent {};
struct PendingIdAddedEvent : EntryIdEvent {};
struct AwaitingIdAddedEvent : EntryIdEvent {};
struct AcceptedIdRemovedEvent : EntryIdEvent {};
struct PendingIdRemovedEvent : EntryIdEvent {};
struct AwaitingIdRemovedEvent : EntryIdEvent {};

using EntryNames = OrderedMap<EntityId, std::string>;
struct EntryListsNamesEvent : EcsEvent, SharedMarker {
  EntryNames AcceptedNames, PendingNames, AwaitingNames;
  FIELDS(EcsEvent, AcceptedNames, PendingNames, AwaitingNames)
};
struct EntryAcceptedNamesEvent : EcsEvent, SharedMarker {
  EntryNames Names;
  FIELDS(EcsEvent, Names)
};

// Requests about another player. To the user, and forwarded to the server.
struct EntryRelationRequest : EcsEvent, SharedMarker {
  std::shared_ptr<IEntity> Entity;
  FIELDS(EcsEvent, Entity)

  template <class Request>
  static void Send(IEntity& entry, IEntity& user) {
    Request request;
    request.Entity = entry.Share();
    user.ScheduleEvent(request);
  }
};
struct EntryAcceptEvent : EntryRelationRequest {};
struct EntryDeclineEvent : EntryRelationRequest {};
struct EntryRemoveEvent : EntryRelationRequest {};
struct EntryCancelEvent : EntryRelationRequest {};  // withdraws the user's own request
struct EntryRequestEvent : EntryRelationRequest {};

// Clicks on the buttons of a player's row. To the player's entity.
struct EntryAcceptActionEvent : EcsEvent {};
struct EntryDeclineActionEvent : EcsEvent {};
struct EntryRemoveActionEvent : EcsEvent {};
struct EntryCancelActionEvent : EcsEvent {};
struct EntryRequestActionEvent : EcsEvent {};

/// Shows the buttons on a player's row that fit the player's relation to the user.
class EntryActionsView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> RequestObject, AcceptedObject, PendingObject, AwaitingObject;
  FIELDS(Behaviour, RequestObject, AcceptedObject, PendingObject, AwaitingObject)
};

/// On the user: the players whose requests the user has not seen yet.
struct EntryTallyComponent : PlainComponent {
  OrderedSet<EntityId> Unseen;
  FIELDS(PlainComponent, Unseen)
};

class EntryCountBadge : public Behaviour, public IComponent {
 public:
  Ref<Text> Number;
  Ref<GameObject> Badge;
  FIELDS(Behaviour, Number, Badge)
};

/// Shows a count such as " (3)" after the caption of a tab. On the same object as the text.
class EntryCountLabel : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::int32_t Count = 0;

  void SetCount(std::int32_t value);
};

}  // namespace game
