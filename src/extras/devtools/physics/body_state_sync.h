#pragma once

#include "framework/system.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/rigidbody.h"

namespace game {

struct RigidbodyComponent;

/// Holds the position and movement of a body, in world space.
struct BodyState {
  Vector3 Position, Velocity, AngularVelocity;
  Quaternion Rotation = Quaternion::Identity;
  RECORD(Position, Velocity, AngularVelocity, Rotation)

  static BodyState FromBody(const Rigidbody& body);
};

/// Sent by the machine that moves a body, through the server, to the other machines.
struct BodyStateEvent : EcsEvent, SharedMarker {
  BodyState State;
  FIELDS(EcsEvent, State)
};

// On a body that another machine moves.
struct BodyStateComponent : PlainComponent, SharedMarker {
  BodyState State;  // the latest received state
  FIELDS(PlainComponent, State)
};
struct BodyStatePendingMarker : PlainComponent, SharedMarker {};  // the received state was not applied yet

// On a body that this machine moves.
struct BodyOwnerMarker : PlainComponent, SharedMarker {};
struct BodySendMark : PlainComponent {
  float Time = 0;  // when the last state was sent, in seconds since the scene was loaded
  Vector3 Velocity;
  FIELDS(PlainComponent, Time, Velocity)
};

/// On the visible child of a body: when the body jumps to a new position, the child moves there smoothly.
class CorrectionSmoother : public Behaviour, public IComponent {
 public:
  float Speed = 5;  // share of the distance per second
  FIELDS(Behaviour, Speed)

  Vector3 LocalPosition;  // remaining offset from the body
  Quaternion LocalRotation = Quaternion::Identity;
  Vector3 SavedPosition;
  Quaternion SavedRotation = Quaternion::Identity;
  Ref<Rigidbody> Body;

  void Start() override { Body = GetComponentInParent<Rigidbody>(); }
  void Update() override { Step(); }
  void SavePose();     // call before the body jumps
  void RestorePose();  // call after the body has jumped
  void Step();
};

/// Keeps free bodies at the same position on all machines.
class BodyStateSync : public EntityLookup {
 public:
  static constexpr float SendInterval = 1;       // seconds
  static constexpr float VelocityThreshold = 5;  // in m/s; larger changes are sent immediately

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
  void StopSending(ComponentRemovedEvent& event, NodeWith<BodyOwnerMarker>& body);
  void Send(AfterFixedStepEvent& event, SenderNode& body);
  void Receive(BodyStateEvent& event, ReceiverNode& body, Self<Optional<SmootherNode>> visual);
  void Apply(ComponentAddedEvent& event, PendingNode& body);

  static bool ShouldSend(const BodyState& state, BodySendMark& mark);  // if true, `mark` is updated
  static void ApplyBodyState(const BodyState& state, const RigidbodyComponent& body);
};

/// Moves the object's body to the place that was clicked.
class ClickPlacement : public Behaviour {
 public:
  void Update() override;
};

}  // namespace game
