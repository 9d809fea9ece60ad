#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

class EntityLink;

/// Next to an EntityBehaviour: refers to the entity of another object in the scene.
struct EntityReferenceComponent : Behaviour, IComponent {
  Ref<EntityLink> Holder;
  FIELDS(Behaviour, Holder)
};

struct ReferableMarker : PlainComponent, SharedMarker {};  // lets an EntityReferenceComponent find this entity
struct ReferenceResolvedMarker : PlainComponent {};        // the referenced entity exists

struct ReferenceFlagsComponent : PlainComponent {
  Ref<Object> Reference;
  bool FlagA = false, FlagB = false;
  FIELDS(PlainComponent, Reference, FlagA, FlagB)
};

}  // namespace game
