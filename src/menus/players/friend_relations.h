#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

// On the entity of another player: what he is to the user.
struct AcceptedEntryMarker : PlainComponent {};  // a friend
struct PendingEntryMarker : PlainComponent {};   // waits for the user's answer
struct AwaitingEntryMarker : PlainComponent {};  // the user waits for his

/// On the user: the ids of these players.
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

// What the user wants of another player; to the user, and so to the server.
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
struct EntryCancelEvent : EntryRelationRequest {};  // ends the waiting for his answer
struct EntryRequestEvent : EntryRelationRequest {};

// The buttons of a player's row; to his entity.
struct EntryAcceptActionEvent : EcsEvent {};
struct EntryDeclineActionEvent : EcsEvent {};
struct EntryRemoveActionEvent : EcsEvent {};
struct EntryCancelActionEvent : EcsEvent {};
struct EntryRequestActionEvent : EcsEvent {};

/// Shows on a player's row what the user can do about him.
class EntryActionsView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> RequestObject, AcceptedObject, PendingObject, AwaitingObject;
  FIELDS(Behaviour, RequestObject, AcceptedObject, PendingObject, AwaitingObject)
};

/// On the user: the requests that he has not seen yet.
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

/// " (3)" behind the caption of a tab; its object has the text.
class EntryCountLabel : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::int32_t Count = 0;

  void SetCount(std::int32_t value);
};

}  // namespace game
