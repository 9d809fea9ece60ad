#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/behaviour.h"

namespace game {

/// The entity wants the part of the source with this id.
struct LinkedIdComponent : PlainComponent, SharedMarker {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};
/// The entity only expects the source to have this id.
struct ExpectedIdComponent : PlainComponent, SharedMarker {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};

/// On a source: a behaviour that it hands to the entities that are linked to it.
class LinkSource : public Behaviour, public IComponent {
 public:
  Ref<IComponent> Part;
  FIELDS(Behaviour, Part)
};

struct LinkedIdEvent : EcsEvent {
  explicit LinkedIdEvent(EntityId id = 0) : Id(id) {}
  EntityId Id;
  FIELDS(EcsEvent, Id)
};
// To a source that is not the one with this id.
struct LinkedIdRequestEvent : LinkedIdEvent {
  using LinkedIdEvent::LinkedIdEvent;
};
struct LinkedIdMismatchEvent : LinkedIdEvent {
  using LinkedIdEvent::LinkedIdEvent;
};

/// Asks an item of the market what a link to it shows.
struct LinkedItemQuery : EcsEvent {
  std::string IconKey, Name, Description;
  std::int32_t FullPrice = 0, Price = 0;
};

}  // namespace game
