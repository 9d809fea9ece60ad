#pragma once

#include "framework/framework.h"
#include "platform/physics/rigidbody.h"

namespace platform {
class Animation;
struct AnimationState;
}  // namespace platform

namespace game {

/// A small creature on the map. It moves towards a target, turns itself upright and jumps.
class AnimatedActor : public Behaviour {
 public:
  enum class ActorState { None, Intro, Idle, Walking, Jumping };

  bool StartWalking = false;  // starts immediately; walks forwards if there is no target
  std::string IntroClip = "Intro", WalkClip = "Walk", JumpClip = "Jump", IdleClip = "Idle";
  float Mass = 1, AnimationSpeedFactor = 1, MoveForce = 10, TurnTorque = 10;
  float MaxSpeed = 10;  // m/s
  float GroundDrag = 1, JumpForce = 500, MaxDepenetrationVelocity = 2;
  Ref<Rigidbody> Target;
  FIELDS(Behaviour, StartWalking, IntroClip, WalkClip, JumpClip, IdleClip, Mass, AnimationSpeedFactor, MoveForce,
         TurnTorque, MaxSpeed, GroundDrag, JumpForce, MaxDepenetrationVelocity, Target)

  bool Grounded = false, Jumped = false;
  ActorState State = ActorState::None, AppliedState = ActorState::None;
  Ref<Rigidbody> Body;
  Ref<platform::Animation> Animation;

  void Start() override;
  void Update() override;

  void EnterIntro() { State = ActorState::Intro; }
  void EnterIdle() { State = ActorState::Idle; }
  void EnterWalk();
  void EnterJump();
  void SetMoveAcceleration(float acceleration) { MoveForce = acceleration * Mass; }
  Vector3 DirectionToTarget() const;

 private:
  struct ActorStateEntry {
    std::string ClipName;
    std::shared_ptr<AnimationState> Clip;
    void (AnimatedActor::*Callback)(AnimationState& clip) = nullptr;
    float StartTime = 0;
  };

  void AddState(ActorState state, const std::string& clip, void (AnimatedActor::*callback)(AnimationState&));
  void UprightTorque();
  bool HasEnded(const AnimationState& clip) const;  // whether the clip has ended since the last frame
  void WaitForIntroEnd(AnimationState& clip);
  void WalkStep(AnimationState& clip);
  void WalkOnGround(AnimationState& clip, const Vector3& normal, Vector3 direction, float turn);
  void JumpStep(AnimationState& clip);

  std::map<ActorState, ActorStateEntry> states;
  float clipTime = 0;  // time in the last frame, in cycles of the clip
};

}  // namespace game
