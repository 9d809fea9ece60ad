/*
 * Drives a physics body with a small state machine whose states are tied to animation clips. Start
 * registers a clip and an optional callback for each state. Update then applies the upright
 * torque, cross-fades when State has changed, and runs the callback of the current state. The
 * callbacks move the body, set the clip speed and switch State themselves; a switch takes effect
 * in the next Update.
 */
#include "extras/battle/world/creature.h"

#include "battle/vehicle/safe_physics.h"
#include "platform/animation/legacy_animation.h"
#include "services/math/game_layers.h"
#include "services/math/math_util.h"

namespace game {

REGISTER(AnimatedActor);

static float Place(const AnimationState& clip) { return clip.NormalizedTime - std::floor(clip.NormalizedTime); }

void AnimatedActor::Start() {
  Body = GetComponent<Rigidbody>();
  Animation = GetComponent<platform::Animation>();
  Body->SetMass(Mass);
  Body->MaxDepenetrationVelocity = MaxDepenetrationVelocity;
  AddState(ActorState::Intro, IntroClip, &AnimatedActor::WaitForIntroEnd);
  // Without a callback, this state lasts until other code changes State.
  AddState(ActorState::Idle, IdleClip, nullptr);
  AddState(ActorState::Walking, WalkClip, &AnimatedActor::WalkStep);
  AddState(ActorState::Jumping, JumpClip, &AnimatedActor::JumpStep);
  if (StartWalking) EnterWalk();
}

void AnimatedActor::AddState(ActorState state, const std::string& clip,
                             void (AnimatedActor::*callback)(AnimationState&)) {
  states[state] = {clip, Animation->State(clip), callback};
}

void AnimatedActor::Update() {
  UprightTorque();
  auto found = states.find(State);
  if (found == states.end()) return;
  ActorStateEntry& entry = found->second;
  if (State != AppliedState) {
    Animation->CrossFade(entry.ClipName);
    clipTime = 0;
    AppliedState = State;
    entry.StartTime = Time::TimeSinceLevelLoad();
  }
  if (!entry.Callback || !entry.Clip) return;
  (this->*entry.Callback)(*entry.Clip);
  // Stored after the callback, because HasEnded compares the clip's new time with the one from the
  // previous frame.
  clipTime = entry.Clip->NormalizedTime;
}

void AnimatedActor::EnterWalk() {
  Grounded = true;
  State = ActorState::Walking;
}
void AnimatedActor::EnterJump() {
  State = ActorState::Jumping;
  // Lets JumpStep apply its force once more.
  Jumped = false;
}

Vector3 AnimatedActor::DirectionToTarget() const {
  if (Target) return (Target->Position() - Body->Position()).Normalized();
  return StartWalking ? Vector3::Forward : Vector3::Zero;
}

void AnimatedActor::UprightTorque() {
  Vector3 up = Body->GetTransform()->Up();
  // A body tilted by more than about 78 degrees (up.Y below 0.2) is righted with 400 times the
  // gain.
  float gain = up.Y < 0.2f ? 0.2f : 0.0005f;
  PhysicsUtil::AddTorqueSafe(*Body, Quaternion::FromToRotation(up, Vector3::Up).EulerAngles() * gain);
}

bool AnimatedActor::HasEnded(const AnimationState& clip) const {
  constexpr float end = 0.99f;  // share of a cycle that counts as its end, because few frames fall into the rest
  // True once per cycle: from 0.97 to 1.00 the floors go from -1 to 0, while from 1.00 to 1.03
  // both are 0.
  return std::floor(clip.NormalizedTime - end) > std::floor(clipTime - end);
}

void AnimatedActor::WaitForIntroEnd(AnimationState& clip) {
  if (Target && HasEnded(clip)) EnterWalk();
}

void AnimatedActor::WalkStep(AnimationState& clip) {
  Vector3 direction = DirectionToTarget();
  if (direction.Equals(Vector3::Zero)) {
    clip.Speed = 0;
    return;
  }
  Ref<Transform> transform = Body->GetTransform();
  Vector3 up = transform->Up();
  float turn = static_cast<float>(MathUtil::Sign(Vector3::Dot(direction, transform->Right())));
  RaycastHit ground;
  // The ray starts 0.2 above the position and so reaches 0.8 below it. It follows the body's own
  // axis, so a creature lying on its side does not find the ground beneath it.
  Grounded = Physics::Raycast(Body->Position() + up * 0.2f, -up, ground, 1, LayerMasks::Ground);
  if (Grounded) {
    WalkOnGround(clip, ground.Normal, direction, turn);
  } else {
    clip.Speed = up.Y < 0.1f ? 4.0f : 0.2f;
    // No drag in the air; WalkOnGround restores it on the next contact.
    Body->LinearDamping = 0;
  }
}

void AnimatedActor::WalkOnGround(AnimationState& clip, const Vector3& normal, Vector3 direction, float turn) {
  Vector3 velocity = Body->Velocity();
  if (velocity.Magnitude() > MaxSpeed) {
    velocity = velocity.Normalized() * MaxSpeed;
    PhysicsUtil::SetVelocitySafe(*Body, velocity);
  }
  clip.Speed = Vector3::ProjectOnPlane(velocity, normal).Magnitude() * AnimationSpeedFactor;
  // On slopes of less than 60 degrees the force follows the surface; on steeper ones the direction
  // stays as it is.
  if (normal.Y > 0.5f) direction = Vector3::ProjectOnPlane(direction, normal);
  direction = (direction + 0.2f * Vector3::Up).Normalized();
  PhysicsUtil::AddTorqueSafe(*Body, 0, TurnTorque * turn, 0);
  PhysicsUtil::AddForceAtPositionSafe(*Body, direction * MoveForce, Body->Position());
  Body->LinearDamping = GroundDrag;
}

void AnimatedActor::JumpStep(AnimationState& clip) {
  clip.Speed = 1.3f;
  // The push comes at 30% of the clip, and `Jumped` keeps later frames from repeating it.
  if (!Jumped && Place(clip) > 0.3f) {
    Vector3 direction = (0.8f * Vector3::Up + 0.2f * DirectionToTarget()).Normalized();
    PhysicsUtil::AddForceSafe(*Body, direction * JumpForce);
    Jumped = true;
  }
  if (HasEnded(clip)) EnterWalk();
}

}  // namespace game
