#pragma once

#include "framework/event.h"
#include "framework/scene/behaviour_events.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animation_clip.h"
#include "platform/animation/animator.h"

namespace game {

// For weapons with a magazine, from the server: the duration of a shot and of reloading.

struct CycleTimeComponent : PlainComponent, SharedMarker {
  float Value = 0;  // seconds from one shot to the next
  FIELDS(PlainComponent, Value)
};
struct SplitTimeComponent : PlainComponent, SharedMarker {
  float Value = 0;  // seconds of the cycle that reloading takes
  FIELDS(PlainComponent, Value)
};
struct RunCountComponent : PlainComponent, SharedMarker {
  int Count = 0;  // remaining shots in the magazine
  FIELDS(PlainComponent, Count)
};

// Sent by the clips of a two-phase animation.
struct PhaseShotEvent : EcsEvent {};
struct PhaseOpenedEvent : EcsEvent {};
struct PhaseEjectedEvent : EcsEvent {};
struct PhaseLoadedEvent : EcsEvent {};
struct PhaseClosedEvent : EcsEvent {};
struct PhaseLockedEvent : EcsEvent {};
struct PhaseReadyEvent : EcsEvent {};
struct PhaseEndedEvent : EcsEvent {};

/// Scales the clips of a shot and of reloading to the time until the next shot.
class TwoPhaseClipDriver : public EntityBoundBehaviour, public IComponent {
 public:
  std::string TriggerA, BoolB = "LastShot", TriggerC = "EndLoading", FirstSpeedName = "ShotSpeed",
                        SecondSpeedName = "LoadingSpeed";
  float SplitOffset = 0.5f;  // seconds of reloading during which the first clip still plays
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
