/*
 * Fits animations of weapons to the time between shots. PhaseEnd works out this time, and each
 * driver turns it into clip speeds in Setup, which the systems call when the timing components
 * arrive. Shot events then only set triggers. Weapons with two clips also pass through resting,
 * running and ending states, and their speed changes while running. Their sounds follow the same
 * events, but are created only after the driver has been set up.
 */
#include "fx/vehicle_model/animators/fitted_animation.h"

#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "framework/system.h"
#include "fx/vehicle_model/animators/model_animator.h"
#include "model/groups.h"
#include "model/vehicle/animator_param_names.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(FitStartComponent);
REGISTER(FitRangeComponent);
REGISTER(FitWindowComponent);
REGISTER(TwoClipFitDriver);
REGISTER(ClipFitDriver);
REGISTER(MultiClipFitDriver);
REGISTER(FitEventRelay);
REGISTER(FitSoundSlots);
REGISTER(FitRestingState);
REGISTER(FitRunningState);
REGISTER(FitEndingState);

// Follows a level that starts at 1 - end and grows by `rate` a second up to 1. The result is the
// time when it reaches `end`, but at least `start`. With rate 0.5, start 1 and end 0.8, the level
// is 0.7 after 1 s; the missing 0.1 takes 0.2 s more, so the result is 1.2. `rate` must not be 0.
float AnimationTiming::PhaseEnd(float rate, float start, float end) {
  float regained = rate * start;
  if (end <= regained) return start;
  float missing = std::min(end - Mathf::Clamp01(regained + 1 - end), 1.0f);
  return missing <= 0 ? start : start + missing / rate;
}
float AnimationTiming::SpeedToFit(const Ref<AnimationClip>& clip, float duration, bool allowSlowDown) {
  // A clip of 2 s gets speed 4 to fit into 0.5 s. A clip of 0.5 s in a duration of 2 s keeps speed
  // 1, or gets 0.25 if it may slow down.
  return clip->Length > duration || (allowSlowDown && clip->Length < duration) ? clip->Length / duration : 1;
}

TwoClipFitDriver::TwoClipFitDriver() : BeginTrigger(AnimatorParamNames[3]) {}

void TwoClipFitDriver::Setup(const Ref<platform::Animator>& animator, float start, float end, float rate, float lead) {
  BeginHash = platform::Animator::StringToHash(BeginTrigger);
  EndHash = platform::Animator::StringToHash(EndTrigger);
  SpeedHash = platform::Animator::StringToHash(SpeedParameter);
  float window = PhaseEnd(rate, start, end);
  if (SecondClip) {
    // The same sum as in PhaseEnd, but the level starts at 1 - lead.
    float missing = end - Mathf::Clamp01(start * rate + Mathf::Clamp01(1 - lead));
    // The second clip has to fit in as well, so its length is taken off. With the numbers of
    // PhaseEnd, a lead of 0.6 and a second clip of 0.4 s, nothing is missing after 1 s, and 0.6 s
    // remain for the first clip.
    Duration = std::min(Mathf::Clamp01(missing) / rate + start, window) - SecondClip->Length;
  }
  if (!FirstClip) return;
  // The speed falls steadily from `StartSpeed` to `EndSpeed`. At the mean of both, the clip plays once in `Duration`.
  StartSpeed = 2 * FirstClip->Length / Duration - EndSpeed;
  // Loss of speed per second. A clip of 2 s with Duration 1 and EndSpeed 1 starts at 3 and loses 2
  // a second; the mean speed of 2 plays it exactly once.
  SpeedRate = (StartSpeed - EndSpeed) / Duration;
  Animator = animator;
}
void TwoClipFitDriver::Begin() {
  // Each run has to start from the full speed again, because the run before has lowered it.
  SetSpeed(StartSpeed);
  Animator->SetTrigger(BeginHash);
}
void TwoClipFitDriver::SetSpeed(float value) {
  speed = value;
  Animator->SetFloat(SpeedHash, value);
}

void ClipFitDriver::Setup(const Ref<platform::Animator>& animator, float start, float end, float rate) {
  Animator = animator;
  TriggerHash = platform::Animator::StringToHash(AnimatorParamNames[3]);
  SpeedHash = platform::Animator::StringToHash(AnimatorParamNames[4]);
  // The speed is set here and not at each shot, so new times take effect only through another
  // Setup.
  Animator->SetFloat(SpeedHash, SpeedToFit(Clip, PhaseEnd(rate, start, end), AllowSlowDown));
}

void MultiClipFitDriver::Setup(const Ref<platform::Animator>& animator, float start, float end, float rate) {
  Animator = animator;
  TriggerHashes = HashAll(TriggerNames);
  SpeedHashes = HashAll(SpeedNames);
  int count = static_cast<int>(Clips.size());
  // Each clip gets the time of `count` shots, since a barrel rests while the others fire in turn.
  // With two clips and 1.2 s per shot that is 2.4 s, so a clip of 3 s plays at 1.25.
  FitAll(static_cast<float>(count) * PhaseEnd(rate, start, end), count);
}
void MultiClipFitDriver::FitAll(float duration, int count) {
  // Names, hashes and clips belong together by index. Clips that are short enough keep speed 1.
  for (int i = 0; i < count; ++i) Animator->SetFloat(At(SpeedHashes, i), SpeedToFit(At(Clips, i), duration, false));
}
std::vector<int> MultiClipFitDriver::HashAll(const std::vector<std::string>& names) {
  std::vector<int> hashes;
  for (const std::string& name : names) hashes.push_back(platform::Animator::StringToHash(name));
  return hashes;
}

namespace {

struct AnimatedNode : Node {
  Has<AnimatorComponent> Model;
  Has<FitStartComponent> Times;
  const Ref<platform::Animator>& Animator() const { return Model->Animator; }
};
struct DestroyedNode : Node {
  Has<DestroyedComponent> IsDestroyed;
};

struct RestingNode : Node {
  Has<FitRestingState> State;
};
struct RunningNode : Node {
  Has<FitRunningState> State;
};
struct EndingNode : Node {
  Has<FitEndingState> State;
};

/// Animates weapons that spin up before each shot.
class TwoClipFitSystem : public EntityLookup {
 public:
  struct NewNode : AnimatedNode {
    Has<TwoClipFitDriver> Driver;
    Has<FitWindowComponent> Window;
    Has<FitEventRelay> Relay;
  };
  struct DriverNode : Node {
    Has<TwoClipFitDriver> Driver;
    Has<FitStateComponent> States;
  };
  // The running state is required, so Step lowers the speed only between DelayedFireEvent and the
  // next change of state.
  struct SpinningNode : DriverNode {
    Has<FitRunningState> IsRunning;
  };
  TwoClipFitSystem() {
    On<&TwoClipFitSystem::Start>();
    On<&TwoClipFitSystem::Begin>();
    On<&TwoClipFitSystem::Finish>();
    On<&TwoClipFitSystem::Step>();
    On<&TwoClipFitSystem::Reset>();
  }

  void Start(ComponentAddedEvent&, NewNode& node) {
    const FitWindowComponent& window = *node.Window;
    node.Driver->Setup(node.Animator(), node.Times->Start, window.End, window.Rate, window.Lead);
    node.Relay->Bind(*node.Entity);
    // The animation exists already; only its times have changed.
    if (node.Entity->HasComponentOf<FitStateComponent>()) return;
    // The states must be known to the machine before the first change to one of them.
    auto& states = node.Entity->AddComponentOf<FitStateComponent>([](auto& component) {
      component.Machine.template AddState<RestingNode>();
      component.Machine.template AddState<RunningNode>();
      component.Machine.template AddState<EndingNode>();
    });
    states.Machine.ChangeState<RestingNode>();
  }
  void Begin(DelayedFireEvent&, DriverNode& node) {
    node.Driver->Begin();
    node.States->Machine.ChangeState<RunningNode>();
  }
  void Finish(DelayedShotEvent&, DriverNode& node) { node.States->Machine.ChangeState<EndingNode>(); }
  void Step(FrameEvent& event, SpinningNode& node) { node.Driver->Step(event.DeltaTime); }
  // Changes only the state, which ends the calls of Step. It sets no trigger and leaves the last
  // speed in the animator.
  void Reset(AnyOf<FireStoppedEvent, FitEndedEvent>, DriverNode& node) {
    node.States->Machine.ChangeState<RestingNode>();
  }
};

/// Plays the sounds of weapons that spin up before each shot.
class FitSoundSlotSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<FitSoundSlots> Sounds;
    Has<SceneObjectComponent> Model;
    Has<TwoClipFitDriver> Driver;
    // TwoClipFitSystem adds this component after Setup, so the Duration that CreateSlots reads has
    // been worked out by then.
    Has<FitStateComponent> IsSetUp;
  };
  struct SoundNode : Node {
    Has<FitSoundSlots> Sounds;
    Has<FitSoundsReady> IsReady;
  };
  FitSoundSlotSystem() {
    On<&FitSoundSlotSystem::CreateSlots>();
    On<&FitSoundSlotSystem::SelectA>();
    On<&FitSoundSlotSystem::SelectB>();
    On<&FitSoundSlotSystem::SelectCE>();
    On<&FitSoundSlotSystem::SelectD>();
    On<&FitSoundSlotSystem::StopCDE>();
    On<&FitSoundSlotSystem::StopAll>();
  }

  void CreateSlots(ComponentAddedEvent&, NewNode& node) {
    FitSoundSlots& slots = *node.Sounds;
    Ref<Transform> parent = node.Model->GameObject->GetTransform();
    for (const Ref<SoundSlot>& slot :
         {slots.SlotA, slots.SlotB, slots.SlotC, slots.SlotD, Ref<SoundSlot>(slots.SlotE)}) {
      slot->SpawnUnder(parent);
    }
    // The sound of slot E fades out over the same time in which the first clip plays.
    slots.SlotE->Player()->SetFadeOutTime(node.Driver->Duration);
    node.Entity->AddComponentOf<FitSoundsReady>();
  }
  // In a full cycle, slot B starts with the delayed fire, C and E with the shot, D with the turn,
  // and A at the end.
  void SelectA(FitEndedEvent&, SoundNode& node) {
    FitSoundSlots& s = *node.Sounds;
    Switch({s.SlotC, s.SlotD, s.SlotE, s.SlotB}, {s.SlotA});
  }
  void SelectB(DelayedFireEvent&, SoundNode& node) {
    FitSoundSlots& s = *node.Sounds;
    Switch({s.SlotC, s.SlotD, s.SlotE, s.SlotA}, {s.SlotB});
  }
  // Slot B is not stopped here, so its sound may run on into the shot.
  void SelectCE(DelayedShotEvent&, SoundNode& node) {
    FitSoundSlots& s = *node.Sounds;
    Switch({s.SlotD}, {s.SlotC, s.SlotE});
  }
  void SelectD(FitTurnedEvent&, SoundNode& node) { Switch({node.Sounds->SlotC}, {node.Sounds->SlotD}); }
  // Leaves A and B alone, unlike StopAll, which silences all five when the vehicle is destroyed.
  void StopCDE(FireStoppedEvent&, SoundNode& node) {
    FitSoundSlots& s = *node.Sounds;
    Switch({s.SlotC, s.SlotD, s.SlotE}, {});
  }
  void StopAll(ComponentAddedEvent&, DestroyedNode&, Joined<VehicleGroupComponent, NodeList<SoundNode>> weapons) {
    for (SoundNode& node : weapons) {
      FitSoundSlots& s = *node.Sounds;
      Switch({s.SlotB, s.SlotA, s.SlotC, s.SlotD, s.SlotE}, {});
    }
  }

 private:
  using Slots = std::initializer_list<Ref<SoundSlot>>;
  // Stops come before starts. The lists last only for the call, so they must not be stored.
  static void Switch(Slots off, Slots on) {
    for (const Ref<SoundSlot>& slot : off) slot->Stop();
    for (const Ref<SoundSlot>& slot : on) slot->Play();
  }
};

/// Animates weapons with one clip for each shot.
class ClipFitSystem : public EntityLookup {
 public:
  struct NewNode : AnimatedNode {
    Has<ClipFitDriver> Driver;
    Has<FitRangeComponent> Range;
  };
  // The marker is added after Setup, so Fire does not meet a driver without its animator and
  // hashes.
  struct ReadyNode : Node {
    Has<ClipFitDriver> Driver;
    Has<AnimatorDriverReady<ClipFitDriver>> IsReady;
  };
  ClipFitSystem() {
    On<&ClipFitSystem::Start>();
    On<&ClipFitSystem::Fire>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(node.Animator(), node.Times->Start, node.Range->End, node.Range->Rate);
    // Start can run again for the same weapon with new times; the marker is then kept.
    node.Entity->AddComponentIfAbsent<AnimatorDriverReady<ClipFitDriver>>();
  }
  void Fire(BarrelDirectionEvent&, ReadyNode& node) { node.Driver->Fire(); }
};

/// Animates weapons with several barrels.
class MultiClipFitSystem : public EntityLookup {
 public:
  struct NewNode : AnimatedNode {
    Has<MultiClipFitDriver> Driver;
    Has<FitRangeComponent> Range;
  };
  struct ReadyNode : Node {
    Has<MultiClipFitDriver> Driver;
    Has<MuzzlePoints> Muzzles;
    Has<AnimatorDriverReady<MultiClipFitDriver>> IsReady;
  };
  MultiClipFitSystem() {
    On<&MultiClipFitSystem::Start>();
    On<&MultiClipFitSystem::Fire>();
  }
  void Start(ComponentAddedEvent&, NewNode& node) {
    node.Driver->Setup(node.Animator(), node.Times->Start, node.Range->End, node.Range->Rate);
    node.Entity->AddComponentIfAbsent<AnimatorDriverReady<MultiClipFitDriver>>();
  }
  // The current muzzle selects the clip, so the lists of the driver have to follow the order of
  // the muzzles.
  void Fire(BarrelDirectionEvent&, ReadyNode& node) { node.Driver->Fire(node.Muzzles->CurrentIndex); }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, TwoClipFitSystem);
INSTALL("EffectsInstaller.Install", 500, FitSoundSlotSystem);
INSTALL("EffectsInstaller.Install", 500, ClipFitSystem);
INSTALL("EffectsInstaller.Install", 500, MultiClipFitSystem);

}  // namespace game
