/*
 * Turns weapon events into animator triggers, playback speeds and gradually changing floats. Each
 * animation system follows the same path: when an entity has its animator, driver and settings,
 * Start calls Setup and adds a ready marker, and the other handlers accept just entities with that
 * marker. Clip drivers compute their speeds once in Setup and then switch triggers, whereas the
 * ramp and timed float drivers move a value in Update and disable themselves at the end of the
 * movement. Several handlers listen to the vehicle losing control and reach its weapons through
 * the vehicle group. OneShotSystem stands apart and plays a sound.
 */
#include "fx/vehicle_model/animators/state_drivers.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/fire_events.h"
#include "battle/weapons/fire_states.h"
#include "battle/weapons/weapon_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/animators/fitted_animation.h"
#include "model/groups.h"
#include "model/vehicle/animator_param_names.h"

namespace game {

REGISTER(CycleTimeComponent);
REGISTER(SplitTimeComponent);
REGISTER(RunCountComponent);
REGISTER(ScaleRateComponent);
REGISTER(SecondTimeComponent);
REGISTER(RampTimesComponent);
REGISTER(GainComponent);
REGISTER(FallProgressComponent);
REGISTER(TwoPhaseClipDriver);
REGISTER(ScaledClipDriver);
REGISTER(RampStateDriver);
REGISTER(ReversibleStateDriver);
REGISTER(TimedFloatDriver);
REGISTER(OneShotPrefabComponent);

static int Hash(const std::string& name) { return Animator::StringToHash(name); }

TwoPhaseClipDriver::TwoPhaseClipDriver() : TriggerA(AnimatorParamNames[3]) {}

void TwoPhaseClipDriver::Setup(IEntity& entity, const Ref<platform::Animator>& animator, float cycle, float split) {
  // The names are fields that can be configured after construction, so they are hashed here and
  // not in the constructor.
  triggerA = Hash(TriggerA);
  boolB = Hash(BoolB);
  triggerC = Hash(TriggerC);
  // The last SplitOffset seconds taken from the reload time go to the first clip, so the two
  // durations still add up to the cycle. With a cycle of 4, a split of 2.5 and an offset of 0.5,
  // the second clip gets 2 seconds and the first one 2.
  float second = split - SplitOffset;
  FirstDuration = cycle - second;
  // Length divided by duration is the speed at which a clip fills its time: 3 seconds of clip in 2
  // seconds need 1.5. This requires split to be above SplitOffset, and cycle to be above the
  // second duration.
  animator->SetFloat(FirstSpeedName, FirstClip->Length / FirstDuration);
  animator->SetFloat(SecondSpeedName, SecondClip->Length / second);
  Animator = animator;
  Bind(entity);
}
void TwoPhaseClipDriver::RunWithBool(bool flag) {
  // Triggers stay set until a transition consumes them. An unused one from Finish would otherwise
  // cut the new run short.
  Animator->ResetTrigger(triggerC);
  Animator->SetTrigger(triggerA);
  Animator->SetBool(boolB, flag);
}
void TwoPhaseClipDriver::Finish() {
  // The reverse of RunWithBool: a start that has not been consumed yet must not replay the
  // sequence after its end.
  Animator->ResetTrigger(triggerA);
  Animator->SetTrigger(triggerC);
}

void ScaledClipDriver::Setup(const Ref<platform::Animator>& animator, float rate, float time) {
  Animator = animator;
  triggerA = Hash(TriggerA);
  triggerB = Hash(TriggerB);
  triggerC = Hash(TriggerC);
  triggerD = Hash(TriggerD);
  // Makes the first clip last 1 / (Factor * rate) seconds, whatever its length. With a Factor of
  // 2, a rate of 0.25 and a clip of 3 seconds, the speed is 1.5 and the clip takes 2 seconds.
  Animator->SetFloat(FirstSpeedName, static_cast<float>(Factor) * rate * FirstClip->Length);
  // Here the setting is a duration and not a rate, so it divides: a clip of 1 second in a time of
  // 0.5 plays at speed 2. The time must not be zero.
  Animator->SetFloat(SecondSpeedName, SecondClip->Length / time);
}
void ScaledClipDriver::StartA() {
  Switch(triggerC, triggerA);
  // An update by zero seconds lets the animator evaluate the new trigger immediately, without
  // advancing the animation.
  Animator->Update(0);
}
// Clears one trigger before setting the other, because an unconsumed trigger stays pending and
// could fire a transition later.
void ScaledClipDriver::Switch(int from, int to) {
  Animator->ResetTrigger(from);
  Animator->SetTrigger(to);
}

void ResumingStateDriver::Bind(const Ref<platform::Animator>& animator) {
  Animator = animator;
  state = Hash(StateName);
  stopTrigger = Hash(StopTrigger);
  NormalizedTime = 0;
}
void ResumingStateDriver::KeepTime() {
  // Drops the count of finished loops and keeps the position within the loop, so 2.25 becomes
  // 0.25.
  NormalizedTime = Mathf::Repeat(Animator->GetCurrentAnimatorStateInfo(Layer).NormalizedTime, 1);
}

void RampStateDriver::Setup(const Ref<platform::Animator>& animator, float upTime, float downTime) {
  Bind(animator);
  valueHash = Hash(ValueName);
  // Change per second that crosses the whole range in the given time. A MaxValue of 3 and an
  // upTime of 1.5 give 2 per second; the down rate is negative. Neither time may be zero.
  UpRate = static_cast<float>(MaxValue) / upTime;
  DownRate = -static_cast<float>(MaxValue) / downTime;
  // Needs the animator from Bind and the hash above.
  Write(0);
  Started = false;
}
void RampStateDriver::Write(float value) {
  Value = value;
  Animator->SetFloat(valueHash, value);
}
void RampStateDriver::Run(bool up) {
  // A stop requested by an earlier Halt may still be pending and would end the loop that starts
  // here.
  Animator->ResetTrigger(stopTrigger);
  Rate = up ? UpRate : DownRate;
  // Resume looks at Started, so the flag is set afterwards. If the loop is running already, just
  // the rate changes and the pose does not jump.
  Resume();
  SetEnabled(true);
  Started = true;
}
void RampStateDriver::Fill() {
  Resume();
  Write(static_cast<float>(MaxValue));
  // The value is at its goal, so Update is not needed until Run enables it again.
  SetEnabled(false);
  Started = true;
}
void RampStateDriver::Halt() {
  Value = 0;
  // Saves the position from which Resume plays the loop next time, before the stop trigger takes
  // the animator out of it.
  KeepTime();
  Animator->SetTrigger(stopTrigger);
  Started = false;
  SetEnabled(false);
}
void RampStateDriver::Resume() {
  if (!Started) PlayState();
}
void RampStateDriver::Update() {
  if (!Animator) return;
  // Clamped to the range from 0 to MaxValue, whatever the frame time. A value of 0.1 falling by
  // 0.5 per second reaches -0.3 after 0.8 seconds and is written as 0, which then halts the
  // driver.
  Write(Mathf::Clamp(Value + Time::DeltaTime() * Rate, 0, static_cast<float>(MaxValue)));
  if (Value <= 0) Halt();
}

void ReversibleStateDriver::Setup(const Ref<platform::Animator>& animator) {
  Bind(animator);
  speedHash = Hash(SpeedName);
  SetEnabled(false);
}
void ReversibleStateDriver::Play(bool forward) {
  Forward = forward;
  Animator->ResetTrigger(stopTrigger);
  Animator->SetFloat(speedHash, forward ? ForwardSpeed : ReverseSpeed);
  // Starts the state at NormalizedTime, with the speed for the new direction already set.
  PlayState();
  SetEnabled(true);
}
void ReversibleStateDriver::Stop() {
  Animator->SetTrigger(stopTrigger);
  SetEnabled(false);
}

void TimedFloatDriver::Setup(const Ref<platform::Animator>& animator, float gain) {
  Animator = animator;
  parameter = Hash(ParameterName);
  Gain = gain;
  Reset();
}
void TimedFloatDriver::Reset() {
  Value = 0;
  ZeroParameter();
  StopAtMax = false;
}
// Chooses the rate at which Value reaches MinValue when the remaining progress, shrinking by Gain
// per second, is used up. With Value 0.8, MinValue 0, Gain 0.5 and progress 0.2, 0.8 is left and
// the rate is -0.5, so the fall takes 1.6 seconds, the same as 0.8 / 0.5.
float TimedFloatDriver::FallRate(float progress) const {
  float left = 1 - progress;
  // The maximum keeps the rate from turning positive when Value is below MinValue. With no
  // progress left the division is avoided, and the value falls as fast as it rises.
  return left > 0 ? -std::max(0.0f, (Value - MinValue) * Gain / left) : -RiseRate;
}
void TimedFloatDriver::Drive(float progress, bool rise) {
  // The rate of a fall is computed once, from Value at this moment, and stays constant until the
  // next call. The progress does not matter for a rise.
  Rate = rise ? RiseRate : FallRate(progress);
  SetEnabled(true);
  // Tells Update which limit is the goal of the movement.
  StopAtMax = rise;
}
void TimedFloatDriver::Update() {
  if (!Animator) return;
  Value += Time::DeltaTime() * Rate;
  if (Value >= MaxValue) {
    Value = MaxValue;
    // Just the limit that the value moves towards ends the updates. A rise that still sits at
    // MinValue in its first frame is clamped there but goes on.
    if (StopAtMax) SetEnabled(false);
  } else if (Value <= MinValue) {
    Value = MinValue;
    if (!StopAtMax) SetEnabled(false);
  }
  // Written after the clamping, and also in the frame that disables the driver, so the animator
  // receives the exact limit.
  Animator->SetFloat(parameter, Value);
}

namespace {

// Base of the nodes that need an animator. AnimatorBindSystem adds the component just when the
// model contains one, so drivers on other models are not set up.
struct AnimatedNode : Node {
  Has<AnimatorComponent> Model;
};

/// Weapons with a magazine.
class TwoPhaseClipSystem : public EntityLookup {
 public:
  struct NewNode : AnimatedNode {
    Has<TwoPhaseClipDriver> Driver;
    Has<CycleTimeComponent> Cycle;
    Has<SplitTimeComponent> Split;
  };
  struct ReadyNode : Node {
    Has<TwoPhaseClipDriver> Driver;
    Has<AnimatorDriverReady<TwoPhaseClipDriver>> IsReady;
  };
  struct LoadedNode : ReadyNode {
    Has<RunCountComponent> Shots;
  };
  TwoPhaseClipSystem() {
    On<&TwoPhaseClipSystem::Start>();
    On<&TwoPhaseClipSystem::Run>();
    On<&TwoPhaseClipSystem::Finish>();
    On<&TwoPhaseClipSystem::FinishWhenStopped>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(*node.Entity, node.Model->Animator, node.Cycle->Value, node.Split->Value);
    // Opens the driver to the handlers below, which is why it follows Setup. After a change of
    // model the marker can be present already.
    node.Entity->AddComponentIfAbsent<AnimatorDriverReady<TwoPhaseClipDriver>>();
  }
  // The last round counts as such at 1, and so does an empty magazine at 0.
  void Run(BarrelDirectionEvent&, LoadedNode& node) { node.Driver->RunWithBool(node.Shots->Count <= 1); }
  void Finish(PhaseEndedEvent&, ReadyNode& node) { node.Driver->Finish(); }
  void FinishWhenStopped(FireStoppedEvent&, ReadyNode& node) { node.Driver->Finish(); }
};

/// Weapons that charge before they fire.
class ScaledClipSystem : public EntityLookup {
 public:
  struct NewNode : AnimatedNode {
    Has<ScaledClipDriver> Driver;
    Has<ScaleRateComponent> Rate;
    Has<SecondTimeComponent> Time;
  };
  struct ReadyNode : Node {
    Has<ScaledClipDriver> Driver;
    Has<AnimatorDriverReady<ScaledClipDriver>> IsReady;
  };
  // Weapons with an animator belong to the same vehicle group as the vehicle. Lacking the driver
  // keeps the firing weapon itself out of the join.
  struct VehicleNode : AnimatedNode {
    Lacks<ScaledClipDriver> IsNoWeapon;
  };
  ScaledClipSystem() {
    On<&ScaledClipSystem::Start>();
    On<&ScaledClipSystem::StartA>();
    On<&ScaledClipSystem::StartB>();
    On<&ScaledClipSystem::FireC>();
    On<&ScaledClipSystem::StartAWithSecond>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(node.Model->Animator, node.Rate->Rate, node.Time->Value);
    node.Entity->AddComponentIfAbsent<AnimatorDriverReady<ScaledClipDriver>>();
  }
  void StartA(DelayedFireEvent&, ReadyNode& node) { node.Driver->StartA(); }
  void StartB(FireStoppedEvent&, ReadyNode& node) { node.Driver->StartB(); }
  void FireC(DelayedShotEvent&, ReadyNode& node) { node.Driver->FireC(); }
  void StartAWithSecond(FireSustainEvent&, ReadyNode& node, Joined<VehicleGroupComponent, VehicleNode> vehicle) {
    node.Driver->StartA();
    // The vehicle's own animator reacts as well, through the same name that TwoPhaseClipDriver
    // uses by default for TriggerA.
    vehicle->Model->Animator->SetTrigger(AnimatorParamNames[3]);
  }
};

/// One sound for all shots of a vehicle's weapons.
class OneShotSystem : public EntityLookup {
 public:
  struct SoundNode : Node {
    Has<OneShotPrefabComponent> Sound;
  };
  struct TargetNode : Node {
    Has<CurrentTarget> Target;
  };
  OneShotSystem() { On<&OneShotSystem::PlayWhenAny>(); }
  // The join collects the targeting entities of the vehicle into a list, so one event makes at
  // most one attempt to play, however many of them there are. Without any, nothing is played.
  void PlayWhenAny(BarrelDirectionEvent&, SoundNode& node, Joined<VehicleGroupComponent, NodeList<TargetNode>> aiming) {
    if (!aiming.empty()) ThrottledOneShot::TryPlay(node.Sound->Prefab);
  }
};

struct DrivingNode : Node {
  Has<ControlEnabledComponent> Drives;
};

/// Parts of weapons that spin up while they fire.
class RampStateSystem : public EntityLookup {
 public:
  struct NewNode : AnimatedNode {
    Has<RampStateDriver> Driver;
    Has<RampTimesComponent> Times;
  };
  struct ReadyNode : Node {
    Has<RampStateDriver> Driver;
    Has<AnimatorDriverReady<RampStateDriver>> IsReady;
  };
  struct FiringNode : ReadyNode {
    Has<FiringState> IsFiring;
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
    node.Entity->AddComponentIfAbsent<AnimatorDriverReady<RampStateDriver>>();
  }
  void RunUp(ComponentAddedEvent&, FiringNode& node) { node.Driver->Run(true); }
  void RunDown(ComponentRemovedEvent&, FiringNode& node) { node.Driver->Run(false); }
  // A second way into the downward ramp, besides the removal of FiringState. Running down twice is
  // harmless to the loop, because Run does not replay a started state.
  void RunDownWhenStopped(FireStoppedEvent&, ReadyNode& node) { node.Driver->Run(false); }
  void Fill(FireSustainEvent&, ReadyNode& node) { node.Driver->Fill(); }
  // Unlike the end of firing, this skips the downward ramp and stops the loop at once.
  void Halt(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, ReadyNode>> weapon) {
    weapon->Driver->Halt();
  }
};

/// Parts of weapons that turn back when they have fired.
class ReversibleStateSystem : public EntityLookup {
 public:
  struct NewNode : AnimatedNode {
    Has<ReversibleStateDriver> Driver;
  };
  struct ReadyNode : Node {
    Has<ReversibleStateDriver> Driver;
    Has<AnimatorDriverReady<ReversibleStateDriver>> IsReady;
  };
  struct FiringNode : ReadyNode {
    Has<FiringState> IsFiring;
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
  // Applies to every ready weapon of the vehicle that lost control, whether it is firing or not.
  void StopWithVehicle(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, ReadyNode>> weapon) {
    weapon->Driver->Stop();
  }
};

/// Parts of weapons that turn as fast as the weapon cools.
class TimedFloatSystem : public EntityLookup {
 public:
  struct NewNode : AnimatedNode {
    Has<TimedFloatDriver> Driver;
    Has<GainComponent> Gain;
  };
  struct ReadyNode : Node {
    Has<TimedFloatDriver> Driver;
    Has<AnimatorDriverReady<TimedFloatDriver>> IsReady;
  };
  struct FiringNode : ReadyNode {
    Has<FiringState> IsFiring;
  };
  // The fall depends on the cooling progress at the end of firing, so the node requires that
  // component in addition to the firing state.
  struct CoolingNode : FiringNode {
    Has<FallProgressComponent> Cooling;
  };
  TimedFloatSystem() {
    On<&TimedFloatSystem::Start>();
    On<&TimedFloatSystem::Reset>();
    On<&TimedFloatSystem::Rise>();
    On<&TimedFloatSystem::Fall>();
    On<&TimedFloatSystem::ZeroParameter>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(node.Model->Animator, node.Gain->Gain);
    node.Entity->AddComponentIfAbsent<AnimatorDriverReady<TimedFloatDriver>>();
  }
  void Rise(ComponentAddedEvent&, FiringNode& node) { node.Driver->Rise(); }
  // Hands over the progress as it is now; later changes of the component do not alter the rate of
  // this fall.
  void Fall(ComponentRemovedEvent&, CoolingNode& node) { node.Driver->Fall(node.Cooling->Progress); }
  void ZeroParameter(FireStoppedEvent&, ReadyNode& node) { node.Driver->ZeroParameter(); }
  void Reset(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, ReadyNode>> weapon) {
    weapon->Driver->Reset();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, TwoPhaseClipSystem);
INSTALL("EffectsInstaller.Install", 500, ScaledClipSystem);
INSTALL("EffectsInstaller.Install", 500, OneShotSystem);
INSTALL("EffectsInstaller.Install", 500, RampStateSystem);
INSTALL("EffectsInstaller.Install", 500, ReversibleStateSystem);
INSTALL("EffectsInstaller.Install", 500, TimedFloatSystem);

}  // namespace game
