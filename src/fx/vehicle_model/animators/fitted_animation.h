#pragma once

#include "audio/players/sound_slot.h"
#include "framework/entities/state_machine.h"
#include "framework/event.h"
#include "framework/scene/behaviour_events.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animation_clip.h"
#include "platform/animation/animator.h"

namespace game {

// From the server: the times of a weapon's shots. A shot uses `End` of a charge that refills by `Rate` per second. The
// next shot is possible after `Start` seconds at the earliest.
struct FitStartComponent : PlainComponent, SharedMarker {
  float Start = 0;
  FIELDS(PlainComponent, Start)
};
struct FitRangeComponent : PlainComponent, SharedMarker {
  float End = 0, Rate = 0;
  FIELDS(PlainComponent, End, Rate)
};
struct FitWindowComponent : PlainComponent, SharedMarker {
  float End = 0, Lead = 0, Rate = 0;
  FIELDS(PlainComponent, End, Lead, Rate)
};

/// Scales animations to the time between two shots.
class AnimationTiming : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  static float PhaseEnd(float rate, float start, float end);  // seconds until the next shot is possible
  static float SpeedToFit(const Ref<AnimationClip>& clip, float duration, bool allowSlowDown);
  static float OverlapFraction(float a, float b) { return Mathf::Clamp01(a + 1 - b); }
  static float RemainingFraction(float a, float b) { return Mathf::Clamp01(b - a); }

  Ref<platform::Animator> Animator;
};

/// Plays two clips: the first one slows down steadily, and ends when the second one starts.
class TwoClipFitDriver : public AnimationTiming {
 public:
  std::string BeginTrigger, EndTrigger = "EndFire", SpeedParameter = "SpinSpeed";
  Ref<AnimationClip> FirstClip, SecondClip;
  float EndSpeed = 0.5f;
  FIELDS(AnimationTiming, BeginTrigger, EndTrigger, SpeedParameter, FirstClip, SecondClip, EndSpeed)

  int BeginHash = 0, EndHash = 0, SpeedHash = 0;
  float SpeedRate = 0, StartSpeed = 0, Duration = 0;

  TwoClipFitDriver();
  void Setup(const Ref<platform::Animator>& animator, float start, float end, float rate, float lead);
  void Begin();
  void Step(float seconds) { SetSpeed(speed - seconds * SpeedRate); }
  void End() { Animator->SetTrigger(EndHash); }
  float Speed() const { return speed; }
  void SetSpeed(float value);

 private:
  float speed = 0;
};

/// Plays one clip for each shot.
class ClipFitDriver : public AnimationTiming {
 public:
  Ref<AnimationClip> Clip;
  bool AllowSlowDown = true;
  FIELDS(AnimationTiming, Clip, AllowSlowDown)

  int TriggerHash = 0, SpeedHash = 0;

  void Setup(const Ref<platform::Animator>& animator, float start, float end, float rate);
  void Fire() { Animator->SetTrigger(TriggerHash); }
};

/// Plays one clip for each barrel.
class MultiClipFitDriver : public AnimationTiming {
 public:
  std::vector<std::string> TriggerNames = {"FireLeft", "FireRight"};
  std::vector<std::string> SpeedNames = {"FireLeftSpeed", "FireRightSpeed"};
  std::vector<Ref<AnimationClip>> Clips;
  FIELDS(AnimationTiming, TriggerNames, SpeedNames, Clips)

  std::vector<int> TriggerHashes, SpeedHashes;

  void Setup(const Ref<platform::Animator>& animator, float start, float end, float rate);
  void FitAll(float duration, int count);
  void Fire(int index) { Animator->SetTrigger(At(TriggerHashes, index)); }

 private:
  static std::vector<int> HashAll(const std::vector<std::string>& names);
};

// Sent by the clips of a weapon's animation.
struct FitBeganEvent : EcsEvent {};
struct FitTurnedEvent : EcsEvent {};
struct FitEndedEvent : EcsEvent {};
class FitEventRelay : public EntityBoundBehaviour, public IComponent {
 public:
  FIELDS(EntityBoundBehaviour)
  void Began() { ScheduleOnEntityIfEnabled<FitBeganEvent>(); }
  void Turned() { ScheduleOnEntityIfEnabled<FitTurnedEvent>(); }
  void Ended() { ScheduleOnEntityIfEnabled<FitEndedEvent>(); }
};
struct FitStateComponent : StateMachineComponent {};
struct FitRestingState : PlainComponent {};
struct FitRunningState : PlainComponent {};
struct FitEndingState : PlainComponent {};

/// On weapons that spin up before each shot: the sounds of their animation.
struct FitSoundSlots : Behaviour, IComponent {
  Ref<SoundSlot> SlotA;   // after the end of the animation
  Ref<SoundSlot> SlotB;   // from the trigger on
  Ref<SoundSlot> SlotC;   // from the shot to the FitTurnedEvent
  Ref<SoundSlot> SlotD;   // from the FitTurnedEvent to the end of the animation
  Ref<PlayerSlot> SlotE;  // from the shot to the end of the animation, where it fades out
  FIELDS(Behaviour, SlotA, SlotB, SlotC, SlotD, SlotE)
};
struct FitSoundsReady : PlainComponent {};

}  // namespace game
