#pragma once

#include "framework/engine/event_builder.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Asks to open the screen that `Key` names: an id, or a link such as "item:102".
struct KeyRequestEvent : EcsEvent {
  Boxed Key;
};

/// Asks where a link text such as "kind:hull" or "item:102" leads. A handler that knows the link sets `Result` to an
/// event, which the sender then schedules, or sets `ScreenType`. A handler that refuses the link sets `Error`.
struct TextLinkEvent : EcsEvent {
  static constexpr std::string_view KindPrefix = "kind:", IdPrefix = "item:";

  std::string Text;
  std::optional<KeptEventBuilder> Result;
  std::string Error;
  const ClassInfo* ScreenType = nullptr;
  std::shared_ptr<IEntity> Entity;  // entity that the screen shows; optional
  bool Mode = false;                // the entity was created for the screen
};

/// Asks to open the screen of an item.
struct ShowEntityEvent : EcsEvent {
  std::shared_ptr<IEntity> Entity;
};

/// To an item, before a link opens the item's screen.
struct LinkTargetEvent : EcsEvent {};

struct LinkableComponent : PlainComponent, SharedMarker {};  // links in texts may refer to this entity
struct LinkVisitedComponent : PlainComponent {};             // the player has followed a link to this container

}  // namespace game
