#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

class EntityLink;

/// Beside an entity's behaviour: refers to the entity that another object of the scene belongs to.
struct EntityReferenceComponent : Behaviour, IComponent {
  Ref<EntityLink> Holder;
  FIELDS(Behaviour, Holder)
};

struct ReferableMarker : PlainComponent, SharedMarker {};  // references to its entity count from now on
struct ReferenceResolvedMarker : PlainComponent {};        // the entity that this one refers to is there

struct ReferenceFlagsComponent : PlainComponent {
  Ref<Object> Reference;
  bool FlagA = false, FlagB = false;
  FIELDS(PlainComponent, Reference, FlagA, FlagB)
};

}  // namespace game
