#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/collider.h"

namespace game {

/// What an entity touches or has near it, in two lists. The server keeps them.
struct ContactRecord {
  std::shared_ptr<IEntity> Entity;
  RECORD(Entity)
};
struct ContactsComponent : PlainComponent, SharedMarker {
  std::vector<ContactRecord> Contacts, FurtherContacts;
  FIELDS(PlainComponent, Contacts, FurtherContacts)
};
/// It stands for this entity, if for any.
struct ContactLinkComponent : PlainComponent, SharedMarker {
  std::optional<std::shared_ptr<IEntity>> Entity;
  FIELDS(PlainComponent, Entity)
};

// An entity has at most one of these.
struct HostileContactMarker : PlainComponent {};
struct FriendlyContactMarker : PlainComponent {};
/// To an entity that has just met an enemy.
struct HostileContactEvent : EcsEvent {};

struct TeamRelations {
  static bool NotSameTeam(const IEntity& entity, const IEntity& other);  // also for what has no side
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
