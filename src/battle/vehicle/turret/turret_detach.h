#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/collider.h"
#include "platform/physics/rigidbody.h"

namespace game {

/// On the prefab of the visible turret: what lets it fly off as a body of its own.
struct TurretPhysicsComponent : Behaviour {
  Ref<MeshCollider> TurretCollider;
  Ref<Rigidbody> TurretBody;
  Ref<Collider> JoiningCollider;  // fills the place of the turret while it is on the hull
  FIELDS(Behaviour, TurretCollider, TurretBody, JoiningCollider)
};

struct TurretDetachedComponent : PlainComponent {};
struct KeepTurretComponent : PlainComponent, SharedMarker {};  // nothing is detached

/// How the turret flies off.
struct TurretVelocityEvent : EcsEvent, SharedMarker {
  Vector3 Velocity, AngularVelocity;
  FIELDS(EcsEvent, Velocity, AngularVelocity)
};

}  // namespace game
