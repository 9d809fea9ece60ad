#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/rigidbody.h"

namespace game {

/// On a companion: the vehicle that it follows. The companion's body is created when both entities exist. The companion
/// is not in the vehicle's group, because each group has only one body.
struct OwnerReferenceComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> OwnerEntity;
  FIELDS(PlainComponent, OwnerEntity)

  static bool IsOwner(const IEntity& vehicle, const IEntity& companion);
};
/// On a companion with a body: the owner that it follows.
struct CompanionAnchorComponent : PlainComponent {
  std::shared_ptr<IEntity> Owner;
  Ref<Rigidbody> OwnerBody;
  FIELDS(PlainComponent, Owner, OwnerBody)
};
struct CompanionActiveMarker : PlainComponent {};    // the companion follows its owner
struct CompanionReleasedMarker : PlainComponent {};  // the companion has lost its owner

/// To a companion and its owner, shortly after the companion's body was created.
struct CompanionLinkedEvent : EcsEvent {};
/// To a companion that is ready to follow.
struct CompanionReadyEvent : EcsEvent {};

struct CompanionSettings : PlainComponent, SharedMarker {
  Vector3 Offset;          // from the owner's body to the companion's place, in world space
  float MaxPullForce = 0;  // N
  float PullGain = 0;      // N per metre
  bool StopWhenOwnerLost = false;
  FIELDS(PlainComponent, Offset, MaxPullForce, PullGain, StopWhenOwnerLost)
  void Mend();
};
/// On a companion: the target that it faces.
struct CompanionTargetComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> Target;
  FIELDS(PlainComponent, Target)
};

}  // namespace game
