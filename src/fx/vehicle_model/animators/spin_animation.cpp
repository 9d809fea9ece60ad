/*
 * Drives looping animator states from the firing state of weapons. One driver ramps a float
 * parameter up and down and leaves the loop when it is back at zero; the other plays the loop
 * forwards, then backwards for a limited time. Both keep the loop's position in NormalizedTime, so
 * that the next start continues from there. The systems run Setup first and add a ready marker,
 * which the firing and stopping handlers require. The drivers switch their own Update on and off
 * with SetEnabled.
 */
#include "fx/vehicle_model/animators/spin_animation.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/trigger_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/animators/model_animator.h"
#include "model/groups.h"

namespace game {

REGISTER(RampTimesComponent);
REGISTER(RampStateDriver);
REGISTER(ReversibleStateDriver);

void ResumingStateDriver::Bind(const Ref<platform::Animator>& animator) {
  Animator = animator;
  state = platform::Animator::StringToHash(StateName);
  stopTrigger = platform::Animator::StringToHash(StopTrigger);
  // A newly bound animator starts the loop from its beginning.
  NormalizedTime = 0;
}
void ResumingStateDriver::KeepTime() {
  // The whole part of the normalized time counts finished loops, so just the fraction is kept: 3.7
  // becomes 0.7. Backwards play can go below zero, and Repeat turns -0.1 into 0.9.
  NormalizedTime = Mathf::Repeat(Animator->GetCurrentAnimatorStateInfo(Layer).NormalizedTime, 1);
}

void RampStateDriver::Setup(const Ref<platform::Animator>& animator, float upTime, float downTime) {
  Bind(animator);
  valueHash = platform::Animator::StringToHash(ValueName);
  // The rates cover the whole range in the given times: a MaxValue of 1 with 2 seconds up and 4
  // seconds down gives 0.5 and -0.25 per second. Both times are divisors and must not be zero.
  UpRate = static_cast<float>(MaxValue) / upTime;
  DownRate = -static_cast<float>(MaxValue) / downTime;
  Write(0);
  Started = false;
}
void RampStateDriver::Write(float value) {
  Value = value;
  Animator->SetFloat(valueHash, value);
}
void RampStateDriver::Run(bool up) {
  Animator->ResetTrigger(stopTrigger);
  Rate = up ? UpRate : DownRate;
  // Has to come before Started is set, since Resume plays the state just when Started is false. A
  // change from up to down therefore leaves the loop running without a jump.
  Resume();
  SetEnabled(true);
  Started = true;
}
void RampStateDriver::Fill() {
  Resume();
  Write(static_cast<float>(MaxValue));
  // Without Update the value stays at its maximum until the next Run or Halt.
  SetEnabled(false);
  Started = true;
}
void RampStateDriver::Halt() {
  Value = 0;
  // Keeps the position for the next PlayState, read before the stop trigger can move the animator
  // to another state.
  KeepTime();
  Animator->SetTrigger(stopTrigger);
  Started = false;
  SetEnabled(false);
}
void RampStateDriver::Resume() {
  if (!Started) PlayState();
}
void RampStateDriver::Update() {
  // Update can run before Setup has supplied an animator.
  if (!Animator) return;
  // The clamp absorbs the overshoot of a long frame: 0.95 plus 0.2 seconds at 0.5 would be 1.05
  // and becomes 1. At the maximum Update goes on, at zero it halts and disables itself.
  Write(Mathf::Clamp(Value + Time::DeltaTime() * Rate, 0, static_cast<float>(MaxValue)));
  if (Value <= 0) Halt();
}

void ReversibleStateDriver::Setup(const Ref<platform::Animator>& animator) {
  Bind(animator);
  speedHash = platform::Animator::StringToHash(SpeedName);
  SetEnabled(false);
}
void ReversibleStateDriver::Play(bool forward) {
  Forward = forward;
  // Restarted for both directions, but counted down by Update just while playing backwards.
  timeLeft = ReverseTime;
  Animator->ResetTrigger(stopTrigger);
  Animator->SetFloat(speedHash, forward ? ForwardSpeed : ReverseSpeed);
  // Update stores the position on each frame, so a change of direction continues from the last
  // pose.
  PlayState();
  SetEnabled(true);
}
void ReversibleStateDriver::Stop() {
  Animator->SetTrigger(stopTrigger);
  SetEnabled(false);
}
void ReversibleStateDriver::Update() {
  if (!Animator) return;
  KeepTime();
  // The order of the condition matters: while Forward is true, the subtraction is not evaluated
  // and the time does not run.
  if (!Forward && (timeLeft -= Time::DeltaTime()) <= 0) Stop();
}

namespace {

/// Rotates parts of weapons while they fire.
class RampStateSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<AnimatorComponent> Model;
    Has<RampStateDriver> Driver;
    Has<RampTimesComponent> Times;
  };
  struct ReadyNode : Node {
    Has<RampStateDriver> Driver;
    Has<AnimatorDriverReady<RampStateDriver>> IsReady;
  };
  struct FiringNode : ReadyNode {
    Has<TriggerFiringState> IsFiring;
  };
  struct DrivingNode : Node {
    Has<ControlEnabledComponent> Drives;
  };
  RampStateSystem() {
    On<&RampStateSystem::Start>();
    On<&RampStateSystem::RunUp>();
    On<&RampStateSystem::RunDown>();
    On<&RampStateSystem::RunDownWhenStopped>();
    On<&RampStateSystem::Fill>();
    On<&RampStateSystem::Halt>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(node.Model->Animator, node.Times->UpTime, node.Times->DownTime);
    // Added after Setup, so that no handler below reaches a driver without an animator. It can be
    // there already when a new model has caused another Setup.
    node.Entity->AddComponentIfAbsent<AnimatorDriverReady<RampStateDriver>>();
  }
  void RunUp(ComponentAddedEvent&, FiringNode& node) { node.Driver->Run(true); }
  void RunDown(ComponentRemovedEvent&, FiringNode& node) { node.Driver->Run(false); }
  void RunDownWhenStopped(FireStoppedEvent&, ReadyNode& node) { node.Driver->Run(false); }
  void Fill(FireSustainEvent&, ReadyNode& node) { node.Driver->Fill(); }
  // The event concerns the vehicle, while the drivers are on its weapons, so the join over the
  // vehicle group finds them.
  void Halt(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, ReadyNode>> weapon) {
    weapon->Driver->Halt();
  }
};

/// Rotates parts of weapons backwards after firing.
class ReversibleStateSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<AnimatorComponent> Model;
    Has<ReversibleStateDriver> Driver;
  };
  struct ReadyNode : Node {
    Has<ReversibleStateDriver> Driver;
    Has<AnimatorDriverReady<ReversibleStateDriver>> IsReady;
  };
  struct FiringNode : ReadyNode {
    Has<TriggerFiringState> IsFiring;
  };
  struct DrivingNode : Node {
    Has<ControlEnabledComponent> Drives;
  };
  ReversibleStateSystem() {
    On<&ReversibleStateSystem::Start>();
    On<&ReversibleStateSystem::Forward>();
    On<&ReversibleStateSystem::Reverse>();
    On<&ReversibleStateSystem::Stop>();
    On<&ReversibleStateSystem::StopWithVehicle>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(node.Model->Animator);
    node.Entity->AddComponentIfAbsent<AnimatorDriverReady<ReversibleStateDriver>>();
  }
  void Forward(ComponentAddedEvent&, FiringNode& node) { node.Driver->Play(true); }
  void Reverse(ComponentRemovedEvent&, FiringNode& node) { node.Driver->Play(false); }
  void Stop(FireStoppedEvent&, ReadyNode& node) { node.Driver->Stop(); }
  // Losing control ends the loop at once, without the backwards phase.
  void StopWithVehicle(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, ReadyNode>> weapon) {
    weapon->Driver->Stop();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, RampStateSystem);
INSTALL("EffectsInstaller.Install", 500, ReversibleStateSystem);

}  // namespace game
