#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/behaviour.h"

namespace game {

/// On an entity that gets the `Part` of the LinkSource with this id.
struct LinkedIdComponent : PlainComponent, SharedMarker {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};
/// On an entity that expects the LinkSource to have this id. If the ids differ, the LinkSource gets a
/// LinkedIdMismatchEvent.
struct ExpectedIdComponent : PlainComponent, SharedMarker {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};

/// Holds a behaviour that is added to all entities with a link to this source.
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
// To each LinkSource whose entity does not have the requested id. `Id` is the requested id.
struct LinkedIdRequestEvent : LinkedIdEvent {
  using LinkedIdEvent::LinkedIdEvent;
};
struct LinkedIdMismatchEvent : LinkedIdEvent {
  using LinkedIdEvent::LinkedIdEvent;
};

/// Asks a market item for the icon, text and price that a link to the item shows.
struct LinkedItemQuery : EcsEvent {
  std::string IconKey, Name, Description;
  std::int32_t FullPrice = 0, Price = 0;
};

}  // namespace game
