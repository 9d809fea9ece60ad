#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/collider.h"

namespace game {

/// An entry in the lists of ContactsComponent: an entity that is touched or nearby. The server fills the lists.
struct ContactRecord {
  std::shared_ptr<IEntity> Entity;
  RECORD(Entity)
};
struct ContactsComponent : PlainComponent, SharedMarker {
  std::vector<ContactRecord> Contacts, FurtherContacts;
  FIELDS(PlainComponent, Contacts, FurtherContacts)
};
/// On an object that belongs to a vehicle, such as a mine: that vehicle.
struct ContactLinkComponent : PlainComponent, SharedMarker {
  std::optional<std::shared_ptr<IEntity>> Entity;
  FIELDS(PlainComponent, Entity)
};

// An entity has at most one of these two markers.
struct HostileContactMarker : PlainComponent {};
struct FriendlyContactMarker : PlainComponent {};
/// To an entity that has just touched an enemy.
struct HostileContactEvent : EcsEvent {};

struct TeamRelations {
  /// Whether an entity is on the side of the human player: that of the own vehicle or, without one, of the local
  /// player. A spectator has no side, and sees side 1 as friends.
  static bool IsFriend(const IEntity& entity);
  static bool NotSameTeam(const IEntity& entity, const IEntity& other);  // also true if one of them has no side
  static bool NotSameEntity(const IEntity& entity, const IEntity& other) { return !(entity == other); }
  template <class Event>
  static void TellUnlessSame(IEntity& entity, const IEntity& other) {
    Event event;
    if (NotSameEntity(entity, other)) entity.ScheduleEvent(event);
  }
  static bool BelongsToBody(const Ref<Rigidbody>& body, const Ref<Collider>& collider) {
    return collider->AttachedRigidbody() == body;
  }
};

}  // namespace game
