#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a search: the value that a `ChoiceValueDefaultEvent` restores.
struct ChoiceSourceComponent : PlainComponent, SharedMarker {
  std::int32_t Value = 0;
  FIELDS(PlainComponent, Value)
};
// From the server, to a search: adds a missing `ChosenValueComponent` or `ChosenMarkerComponent`, or removes it.
struct ChoiceValueDefaultEvent : EcsEvent, SharedMarker {};
struct ChoiceValueDropEvent : EcsEvent, SharedMarker {};
struct ChoiceMarkDefaultEvent : EcsEvent, SharedMarker {};
struct ChoiceMarkDropEvent : EcsEvent, SharedMarker {};

struct PanelUpdateRequestEvent : EcsEvent {};  // to the search: updates the play panel

/// Asks an entity for the value of a key.
struct LookupRequestEvent : EcsEvent {
  Boxed Key;
  const ClassInfo* KeyType = nullptr;
  std::int32_t Number = 0;
  std::uint8_t Flag = 0;
  Boxed Result;  // the answer; null if there is none

  void Init(Boxed key, const ClassInfo& type) { Key = std::move(key), KeyType = &type, Flag = 1; }
};
struct LookupKeyComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
struct LookupAttachEvent : EcsEvent, SharedMarker {};  // to the entity that gets the `LookupResultComponent`
struct LookupPendingComponent : PlainComponent {};
struct LookupResultComponent : PlainComponent {
  Boxed Result;
};

struct EntityLinkComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> Target;
  FIELDS(PlainComponent, Target)
};
struct LinkedDeleteEvent : EcsEvent, SharedMarker {};

}  // namespace game
