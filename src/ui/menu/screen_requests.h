#pragma once

#include "framework/engine/event_builder.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Opens the screen that a key or the text of a link stands for.
struct KeyRequestEvent : EcsEvent {
  Boxed Key;
};

/// Asks where the text of a link leads: "kind:hull", "item:102". Who knows it prepares an event, which the sender
/// schedules, or names the type of a page; who refuses it says why.
struct TextLinkEvent : EcsEvent {
  static constexpr std::string_view KindPrefix = "kind:", IdPrefix = "item:";

  std::string Text;
  std::optional<KeptEventBuilder> Result;
  std::string Error;
  const ClassInfo* ScreenType = nullptr;
  std::shared_ptr<IEntity> Entity;  // what that page is about; may be none
  bool Mode = false;                // the entity was made for the page
};

/// Leads the menu to the screen of an item.
struct ShowEntityEvent : EcsEvent {
  std::shared_ptr<IEntity> Entity;
};

/// To an item that a link leads to, before its screen opens.
struct LinkTargetEvent : EcsEvent {};

struct LinkableComponent : PlainComponent, SharedMarker {};  // a text may name the entity by its id
struct LinkVisitedComponent : PlainComponent {};             // a link has led to the container

}  // namespace game
