#pragma once

#include "framework/system.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/rigidbody.h"

namespace game {

struct RigidbodyComponent;

/// Where a body is and how it moves, in the world.
struct BodyState {
  Vector3 Position, Velocity, AngularVelocity;
  Quaternion Rotation = Quaternion::Identity;
  RECORD(Position, Velocity, AngularVelocity, Rotation)

  static BodyState FromBody(const Rigidbody& body);
};

/// From the machine that moves a body, through the server, to the others.
struct BodyStateEvent : EcsEvent, SharedMarker {
  BodyState State;
  FIELDS(EcsEvent, State)
};

// On a body that another machine moves.
struct BodyStateComponent : PlainComponent, SharedMarker {
  BodyState State;  // that came last
  FIELDS(PlainComponent, State)
};
struct BodyStatePendingMarker : PlainComponent, SharedMarker {};  // the body is not in that state yet

// On a body that this machine moves.
struct BodyOwnerMarker : PlainComponent, SharedMarker {};
struct BodySendMark : PlainComponent {
  float Time = 0;  // of the last state that was sent, since the scene was loaded
  Vector3 Velocity;
  FIELDS(PlainComponent, Time, Velocity)
};

/// On what is seen of a body, below it: stays behind when the body jumps, and then glides after it.
class CorrectionSmoother : public Behaviour, public IComponent {
 public:
  float Speed = 5;  // per second
  FIELDS(Behaviour, Speed)

  Vector3 LocalPosition;  // away from its place of rest
  Quaternion LocalRotation = Quaternion::Identity;
  Vector3 SavedPosition;
  Quaternion SavedRotation = Quaternion::Identity;
  Ref<Rigidbody> Body;

  void Start() override { Body = GetComponentInParent<Rigidbody>(); }
  void Update() override { Step(); }
  void SavePose();     // before the jump
  void RestorePose();  // after it
  void Step();
};

/// Keeps free bodies in the same place on all machines.
class BodyStateSync : public EntityLookup {
 public:
  static constexpr float SendInterval = 1;       // seconds
  static constexpr float VelocityThreshold = 5;  // m/s: a larger change is sent at once

  struct OwnedNode : Node {
    Has<BodyOwnerMarker> IsOwned;
    Lacks<BodySendMark> IsNew;
  };
  struct SenderNode : Node {
    Has<RigidbodyComponent> Body;
    Has<BodySendMark> Mark;
  };
  struct ReceiverNode : Node {
    Has<RigidbodyComponent> Body;
    Has<BodyStateComponent> Received;
    Lacks<BodySendMark> IsMovedElsewhere;
  };
  struct PendingNode : Node {
    Has<RigidbodyComponent> Body;
    Has<BodyStateComponent> Received;
    Has<BodyStatePendingMarker> IsPending;
  };
  struct SmootherNode : Node {
    Has<CorrectionSmoother> Smoother;
  };

  BodyStateSync();
  void SetUp(ComponentAddedEvent& event, OwnedNode& body);
  void Send(AfterFixedStepEvent& event, SenderNode& body);
  void Receive(BodyStateEvent& event, ReceiverNode& body, Self<Optional<SmootherNode>> visual);
  void Apply(ComponentAddedEvent& event, PendingNode& body);

  static bool ShouldSend(const BodyState& state, BodySendMark& mark);  // and if so, marks it as sent
  static void ApplyBodyState(const BodyState& state, const RigidbodyComponent& body);
};

/// Puts the body of its object where the pointer clicks.
class ClickPlacement : public Behaviour {
 public:
  void Update() override;
};

}  // namespace game
