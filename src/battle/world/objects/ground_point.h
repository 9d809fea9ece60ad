#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/physics.h"

namespace game {

/// Asks for the ground below a point. The answer is the entity's first GroundPointComponent.
struct GroundPointRequest : EcsEvent {
  explicit GroundPointRequest(const Vector3& position = {}) : Position(position) {}
  Vector3 Position;
  FIELDS(EcsEvent, Position)
};
struct GroundPointComponent : PlainComponent {
  RaycastHit Hit;  // all zero without ground
  bool HasHit = false;

  void FindBelow(const Vector3& position);
};

// Where and how large a battle object is.
struct ObjectPositionComponent : PlainComponent, SharedMarker {
  Vector3 Position;
  FIELDS(PlainComponent, Position)
};
struct ObjectRadiusComponent : PlainComponent, SharedMarker {
  float Radius = 0;  // metres
  FIELDS(PlainComponent, Radius)
};

// On its prefab: shows its radius.

struct AreaMarker : Behaviour {};
struct AreaMarkerVisual : Behaviour {  // on the same object
  Color FriendlyColor, HostileColor;   // that it has for the side of its owner, and for the others
  FIELDS(Behaviour, FriendlyColor, HostileColor)
};
struct AreaMarkerLink : Behaviour {
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;
};

}  // namespace game
