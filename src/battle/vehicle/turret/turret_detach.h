#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/collider.h"
#include "platform/physics/rigidbody.h"

namespace game {

/// On the prefab of the visible turret: the parts for its flight as a separate body.
struct TurretPhysicsComponent : Behaviour {
  Ref<MeshCollider> TurretCollider;
  Ref<Rigidbody> TurretBody;
  Ref<Collider> JoiningCollider;  // optional; replaces TurretCollider while the turret is on the hull
  FIELDS(Behaviour, TurretCollider, TurretBody, JoiningCollider)
};

struct TurretDetachedComponent : PlainComponent {};
struct KeepTurretComponent : PlainComponent, SharedMarker {};  // the turret stays on the wreck

/// To a destroyed vehicle: the velocity of its detached turret.
struct TurretVelocityEvent : EcsEvent, SharedMarker {
  Vector3 Velocity, AngularVelocity;
  FIELDS(EcsEvent, Velocity, AngularVelocity)
};

}  // namespace game
