#pragma once

#include "framework/scene/entity_behaviour.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On an object with effects that change the whole picture: makes these effects components of an entity.
class ScreenEffectBehaviour : public EntityBehaviour {
 public:
  FIELDS(EntityBehaviour)
};
struct ScreenEffectMarker : PlainComponent, SharedMarker {};  // on the entity of a ScreenEffectBehaviour

}  // namespace game
