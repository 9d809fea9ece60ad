#pragma once

#include "framework/event.h"
#include "framework/scene/behaviour_events.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animation_clip.h"
#include "platform/animation/animator.h"
#include "services/scene/one_shot_sound.h"

namespace game {

// What they need to know of a weapon.

struct CycleTimeComponent : PlainComponent, SharedMarker {
  float Value = 0;  // seconds from shot to shot
  FIELDS(PlainComponent, Value)
};
struct SplitTimeComponent : PlainComponent, SharedMarker {
  float Value = 0;  // seconds of it for loading
  FIELDS(PlainComponent, Value)
};
struct RunCountComponent : PlainComponent, SharedMarker {
  int Count = 0;  // shots left in the magazine
  FIELDS(PlainComponent, Count)
};
struct ScaleRateComponent : PlainComponent, SharedMarker {
  float Rate = 0;
  FIELDS(PlainComponent, Rate)
};
struct SecondTimeComponent : PlainComponent, SharedMarker {
  float Value = 0;  // seconds
  FIELDS(PlainComponent, Value)
};
struct RampTimesComponent : PlainComponent, SharedMarker {
  float UpTime = 1, DownTime = 1;  // seconds
  FIELDS(PlainComponent, UpTime, DownTime)
};
struct GainComponent : PlainComponent, SharedMarker {
  float Gain = 0;  // progress per second
  FIELDS(PlainComponent, Gain)
};
struct FallProgressComponent : PlainComponent, SharedMarker {
  float Progress = 0;  // 0 to 1
  FIELDS(PlainComponent, Progress)
};
struct FloatTableComponent : PlainComponent {
  OrderedMap<std::string, float> Values;
};

// The drivers.

// Moments of a two-phase animation, called by its clips.
struct PhaseShotEvent : EcsEvent {};
struct PhaseOpenedEvent : EcsEvent {};
struct PhaseEjectedEvent : EcsEvent {};
struct PhaseLoadedEvent : EcsEvent {};
struct PhaseClosedEvent : EcsEvent {};
struct PhaseLockedEvent : EcsEvent {};
struct PhaseReadyEvent : EcsEvent {};
struct PhaseEndedEvent : EcsEvent {};

/// Fits a shot and the loading after it into the time until the next one.
class TwoPhaseClipDriver : public EntityBoundBehaviour, public IComponent {
 public:
  std::string TriggerA, BoolB = "LastShot", TriggerC = "EndLoading", FirstSpeedName = "ShotSpeed",
                        SecondSpeedName = "LoadingSpeed";
  float SplitOffset = 0.5f;  // seconds
  Ref<AnimationClip> FirstClip, SecondClip;
  FIELDS(EntityBoundBehaviour, TriggerA, BoolB, TriggerC, FirstSpeedName, SecondSpeedName, SplitOffset, FirstClip,
         SecondClip)

  Ref<platform::Animator> Animator;
  float FirstDuration = 0;  // seconds

  TwoPhaseClipDriver();
  void Setup(IEntity& entity, const Ref<platform::Animator>& animator, float cycle, float split);
  void RunWithBool(bool flag);
  void Finish();

  void TellShot() { ScheduleOnEntityIfEnabled<PhaseShotEvent>(); }
  void TellOpened() { ScheduleOnEntityIfEnabled<PhaseOpenedEvent>(); }
  void TellEjected() { ScheduleOnEntityIfEnabled<PhaseEjectedEvent>(); }
  void TellLoaded() { ScheduleOnEntityIfEnabled<PhaseLoadedEvent>(); }
  void TellClosed() { ScheduleOnEntityIfEnabled<PhaseClosedEvent>(); }
  void TellLocked() { ScheduleOnEntityIfEnabled<PhaseLockedEvent>(); }
  void TellReady() { ScheduleOnEntityIfEnabled<PhaseReadyEvent>(); }
  void TellEnded() { ScheduleOnEntityIfEnabled<PhaseEndedEvent>(); }

 private:
  int triggerA = 0, boolB = 0, triggerC = 0;
};

/// Fits two clips to a rate and to a time.
class ScaledClipDriver : public Behaviour, public IComponent {
 public:
  std::string TriggerA = "Charge", TriggerB = "Discharge", TriggerC = "Release", TriggerD = "Cancel",
              FirstSpeedName = "ChargeSpeed", SecondSpeedName = "ReleaseSpeed";
  int Factor = 2;
  Ref<AnimationClip> FirstClip, SecondClip;
  FIELDS(Behaviour, TriggerA, TriggerB, TriggerC, TriggerD, FirstSpeedName, SecondSpeedName, Factor, FirstClip,
         SecondClip)

  Ref<platform::Animator> Animator;

  void Setup(const Ref<platform::Animator>& animator, float rate, float time);
  void StartA();  // the animator answers in this frame
  void StartB() { Switch(triggerC, triggerB); }
  void FireC() { Animator->SetTrigger(triggerC); }
  void FireD() { Animator->SetTrigger(triggerD); }

 private:
  void Switch(int from, int to);
  int triggerA = 0, triggerB = 0, triggerC = 0, triggerD = 0;
};

/// Plays a looping state, and remembers where it stopped.
class ResumingStateDriver : public Behaviour, public IComponent {
 public:
  std::string StateName = "Spin", StopTrigger = "StopSpin";
  int Layer = 0;
  FIELDS(Behaviour, StateName, StopTrigger, Layer)

  Ref<platform::Animator> Animator;
  float NormalizedTime = 0;

 protected:
  void Bind(const Ref<platform::Animator>& animator);
  void PlayState() { Animator->Play(state, Layer, NormalizedTime); }
  void KeepTime();
  int state = 0, stopTrigger = 0;
};

/// Runs the state up and down again.
class RampStateDriver : public ResumingStateDriver {
 public:
  std::string ValueName = "SpinLevel";
  int MaxValue = 1;
  FIELDS(ResumingStateDriver, ValueName, MaxValue)

  float UpRate = 0, DownRate = 0, Rate = 0;  // per second
  float Value = 0;
  bool Started = false;

  void Setup(const Ref<platform::Animator>& animator, float upTime, float downTime);
  void Run(bool up);
  void Fill();
  void Halt();
  void Resume();
  void Update() override;

 private:
  void Write(float value);
  int valueHash = 0;
};

/// Plays the state forward, or slowly back.
class ReversibleStateDriver : public ResumingStateDriver {
 public:
  std::string SpeedName = "SpinSpeed";
  float ReverseSpeed = -0.25f, ForwardSpeed = 1;
  FIELDS(ResumingStateDriver, SpeedName, ReverseSpeed, ForwardSpeed)

  bool Forward = false;

  void Setup(const Ref<platform::Animator>& animator);
  void Play(bool forward);
  void Stop();
  void Update() override {
    if (Animator) KeepTime();
  }

 private:
  int speedHash = 0;
};

/// Moves a parameter up at a fixed rate, and down so that it arrives together with a progress.
class TimedFloatDriver : public Behaviour, public IComponent {
 public:
  float MinValue = 0.125f, MaxValue = 1;
  std::string ParameterName = "SpinSpeed";
  float RiseRate = 0.6f;  // per second
  FIELDS(Behaviour, MinValue, MaxValue, ParameterName, RiseRate)

  Ref<platform::Animator> Animator;
  float Rate = 0, Value = 0, Gain = 0;
  bool StopAtMax = false;

  void Setup(const Ref<platform::Animator>& animator, float gain);
  void Reset();
  void Fall(float progress) { Drive(progress, false); }
  void Drive(float progress, bool rise);
  void Rise() { Drive(0, true); }
  void ZeroParameter() { Animator->SetFloat(parameter, 0); }
  void Update() override;

 private:
  float FallRate(float progress) const;
  int parameter = 0;
};

// Beside them.

/// On sounds of which one in half a second is enough.
class ThrottledOneShot : public OneShotSound {
 public:
  FIELDS(OneShotSound)
  static bool TryPlay(const Ref<GameObject>& prefab) { return TryPlayThrottled(prefab, 1, 0.5f); }
};
struct OneShotPrefabComponent : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};

}  // namespace game
