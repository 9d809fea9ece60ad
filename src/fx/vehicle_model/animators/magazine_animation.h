#pragma once

#include "framework/event.h"
#include "framework/scene/behaviour_events.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animation_clip.h"
#include "platform/animation/animator.h"

namespace game {

// Weapons with a magazine: the server says how long a shot and the loading take.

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

}  // namespace game
