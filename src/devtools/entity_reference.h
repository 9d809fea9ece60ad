#pragma once

#include "framework/component.h"

namespace game {

class EntityLink;

/// Refers to the entity that an object of the scene belongs to.
struct EntityReferenceComponent : PlainComponent {
  Ref<EntityLink> Holder;
  FIELDS(PlainComponent, Holder)
};

struct ReferableMarker : PlainComponent {};          // references to its entity count from now on
struct ReferenceResolvedMarker : PlainComponent {};  // the entity that this one refers to is there

}  // namespace game
