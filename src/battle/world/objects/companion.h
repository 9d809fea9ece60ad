#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/rigidbody.h"

namespace game {

/// On a companion: the vehicle that it follows. Its body appears when both are there. It stands in no vehicle's group:
/// all of them have one body.
struct OwnerReferenceComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> OwnerEntity;
  FIELDS(PlainComponent, OwnerEntity)
};
/// On a body that follows another one.
struct CompanionAnchorComponent : PlainComponent {
  std::shared_ptr<IEntity> Owner;
  Ref<Rigidbody> OwnerBody;
  FIELDS(PlainComponent, Owner, OwnerBody)
};
struct CompanionActiveMarker : PlainComponent {};    // it follows
struct CompanionReleasedMarker : PlainComponent {};  // its owner is gone

/// To a companion and its owner, when they know each other.
struct CompanionLinkedEvent : EcsEvent {};
/// To a companion that is ready to follow.
struct CompanionReadyEvent : EcsEvent {};

struct CompanionSettings : PlainComponent, SharedMarker {
  Vector3 Offset;          // of its place from the owner's body, in the world
  float MaxPullForce = 0;  // N
  float PullGain = 0;      // N per metre
  bool StopWhenOwnerLost = false;
  FIELDS(PlainComponent, Offset, MaxPullForce, PullGain, StopWhenOwnerLost)
  void Mend();
};
/// Whom it faces.
struct CompanionTargetComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> Target;
  FIELDS(PlainComponent, Target)
};

}  // namespace game
