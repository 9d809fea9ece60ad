#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/physics.h"

namespace game {

/// Requests the ground below a point. The answer is a new GroundPointComponent, unless the entity already has one.
struct GroundPointRequest : EcsEvent {
  explicit GroundPointRequest(const Vector3& position = {}) : Position(position) {}
  Vector3 Position;
  FIELDS(EcsEvent, Position)
};
struct GroundPointComponent : PlainComponent {
  RaycastHit Hit;  // all zero if there is no ground
  bool HasHit = false;

  void FindBelow(const Vector3& position);
};

// The position and the size of a battle object.
struct ObjectPositionComponent : PlainComponent, SharedMarker {
  Vector3 Position;
  FIELDS(PlainComponent, Position)
};
struct ObjectRadiusComponent : PlainComponent, SharedMarker {
  float Radius = 0;  // metres
  FIELDS(PlainComponent, Radius)
};

// On the prefab of a battle object: shows the radius.

struct AreaMarker : Behaviour {};
struct AreaMarkerVisual : Behaviour {  // on the same object as AreaMarker
  Color FriendlyColor, HostileColor;   // for the owner's side; for other sides
  FIELDS(Behaviour, FriendlyColor, HostileColor)
};
struct AreaMarkerLink : Behaviour {
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;
};

}  // namespace game
