/*
 * Sends the state of a body from the machine that owns it, and applies it on the others. SetUp
 * gives an owned body a BodySendMark: with it, Send checks the body after each fixed step; without
 * it, Receive accepts states. A received state moves the body at once, while CorrectionSmoother
 * starts its visible child from the old pose and lets it catch up over the next frames.
 */
#include "extras/devtools/physics/body_state_sync.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/safe_physics.h"
#include "framework/needs/clock.h"
#include "platform/graphics/camera.h"
#include "platform/machine/input.h"
#include "platform/physics/physics.h"

namespace game {

REGISTER(BodyStateEvent);
REGISTER(BodyStateComponent);
REGISTER(BodyStatePendingMarker);
REGISTER(BodyOwnerMarker);

BodyState BodyState::FromBody(const Rigidbody& body) {
  return {body.Position(), body.Velocity(), body.AngularVelocity(), body.Rotation()};
}

void CorrectionSmoother::SavePose() {
  SavedPosition = GetTransform()->Position();
  SavedRotation = GetTransform()->Rotation();
}

void CorrectionSmoother::RestorePose() {
  Transform& transform = *GetTransform();
  PhysicsUtil::SetPositionSafe(transform, SavedPosition);
  PhysicsUtil::SetRotationSafe(transform, SavedRotation);
  // The body has jumped but the child is back at its old place, so the local pose is now the
  // offset that Step has to remove. If an unrotated body jumps from x = 0 to x = 2, a child that
  // was at its center gets local x = -2.
  LocalPosition = transform.LocalPosition();
  LocalRotation = transform.LocalRotation();
  Step();
}

void CorrectionSmoother::Step() {
  if (!Body) return;
  // With a speed of 5 and a frame of 0.02 s, the share is 0.1, so an offset of 1 m shrinks to 0.9
  // m.
  LocalPosition = Vector3::Lerp(LocalPosition, Vector3::Zero, Time::DeltaTime() * Speed);
  LocalRotation = Quaternion::Slerp(LocalRotation, Quaternion::Identity, Time::SmoothDeltaTime() * Speed);
  PhysicsUtil::SetLocalPositionSafe(*GetTransform(), LocalPosition);
  PhysicsUtil::SetLocalRotationSafe(*GetTransform(), LocalRotation);
  Body->SetCenterOfMass(LocalPosition);
}

BodyStateSync::BodyStateSync() {
  On<&BodyStateSync::SetUp>();
  On<&BodyStateSync::StopSending>();
  On<&BodyStateSync::Send>();
  On<&BodyStateSync::Receive>();
  On<&BodyStateSync::Apply>();
}

void BodyStateSync::SetUp(ComponentAddedEvent&, OwnedNode& body) { body.Entity->AddComponentOf<BodySendMark>(); }

void BodyStateSync::StopSending(ComponentRemovedEvent&, NodeWith<BodyOwnerMarker>& body) {
  body.Entity->RemoveComponentIfPresent<BodySendMark>();
}

void BodyStateSync::Send(AfterFixedStepEvent&, SenderNode& body) {
  if (!body.Body->Rigidbody) return;
  BodyStateEvent event;
  event.State = BodyState::FromBody(*body.Body->Rigidbody);
  if (ShouldSend(event.State, *body.Mark)) ScheduleEventOnNode(event, body);
}

void BodyStateSync::Receive(BodyStateEvent& event, ReceiverNode& body, Self<Optional<SmootherNode>> visual) {
  body.Received->State = event.State;
  // The child moves along with the body, so its old world pose has to be saved before the jump.
  if (visual) visual->Smoother->SavePose();
  ApplyBodyState(event.State, *body.Body);
  if (visual) visual->Smoother->RestorePose();
}

void BodyStateSync::Apply(ComponentAddedEvent&, PendingNode& body) {
  ApplyBodyState(body.Received->State, *body.Body);
  body.Entity->RemoveComponentOf<BodyStatePendingMarker>();
}

bool BodyStateSync::ShouldSend(const BodyState& state, BodySendMark& mark) {
  const float now = FrameClock::TimeSinceLevelLoad();
  // The velocity is compared with the last one sent, so slow changes add up until they count. A
  // change of (3, 4, 0) gives 25, which is not above 5 * 5, and waits for the interval; (4, 4, 0)
  // gives 32 and is sent at once.
  const bool isDue = now > mark.Time + SendInterval ||
                     (state.Velocity - mark.Velocity).SqrMagnitude() > VelocityThreshold * VelocityThreshold;
  if (!isDue) return false;
  mark.Velocity = state.Velocity;
  mark.Time = now;
  return true;
}

void BodyStateSync::ApplyBodyState(const BodyState& state, const RigidbodyComponent& body) {
  if (!body.Rigidbody) return;
  PhysicsUtil::SetPositionSafe(*body.Transform(), state.Position);
  PhysicsUtil::SetRotationSafe(*body.Transform(), state.Rotation);
  // The transform must already have the new pose here, because the body takes its pose from it.
  PhysicsUtil::SyncBodyPoseFromTransform(*body.Rigidbody);
  PhysicsUtil::SetVelocitySafe(*body.Rigidbody, state.Velocity);
  PhysicsUtil::SetAngularVelocitySafe(*body.Rigidbody, state.AngularVelocity);
}

void ClickPlacement::Update() {
  // Acts once per click, in the frame in which the left button is released.
  if (!Input::GetMouseButtonUp(0)) return;
  RaycastHit hit;
  if (!Physics::Raycast(Camera::Main()->ScreenPointToRay(Input::MousePosition()), hit)) return;
  RigidbodyComponent body;
  body.Rigidbody = GetComponentInChildren<Rigidbody>();
  const Ref<CorrectionSmoother> smoother = GetComponentInChildren<CorrectionSmoother>();

  smoother->SavePose();
  // Half a unit is added above the point that was hit: (2, 0, 3) gives the position (2, 0.5, 3).
  BodyStateSync::ApplyBodyState(
      {.Position = hit.Point + Vector3::Up * 0.5f, .Rotation = Quaternion::LookRotation(Vector3::Left)}, body);
  body.Rigidbody->ResetInertiaTensor();
  smoother->RestorePose();
}

INSTALL("ExtensionInstaller.Install", 500, BodyStateSync);

}  // namespace game
