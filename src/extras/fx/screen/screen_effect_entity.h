#pragma once

#include "framework/scene/entity_behaviour.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the object of an entity that changes the picture: adds the effects on the same object to the entity.
class ScreenEffectBehaviour : public EntityBehaviour {
 public:
  FIELDS(EntityBehaviour)
};
struct ScreenEffectMarker : PlainComponent, SharedMarker {};  // on the entity

}  // namespace game
