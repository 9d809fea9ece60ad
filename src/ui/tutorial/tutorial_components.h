#pragma once

#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Joins a tutorial and its steps.
class TutorialGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

// On a tutorial.

struct TutorialComponent : PlainComponent {
  std::int64_t TutorialId = 0;
  FIELDS(PlainComponent, TutorialId)
};
struct TutorialPrerequisitesComponent : PlainComponent {
  std::vector<std::int64_t> Prerequisites;  // ids of tutorials that must be completed first
  FIELDS(PlainComponent, Prerequisites)
};
/// On at most one tutorial, from its first step until its completion.
struct RunningTutorialComponent : PlainComponent {};
struct TutorialCompletedComponent : PlainComponent {};

// On a step.

struct TutorialStepComponent : PlainComponent {
  std::int64_t StepId = 0;
  std::string Text;
  bool IsOptional = false;
  FIELDS(PlainComponent, StepId, Text, IsOptional)
};
struct StepItemComponent : PlainComponent {
  EntityId ItemId = 0;  // market item that the step explains
  FIELDS(PlainComponent, ItemId)
};
struct StepTagsComponent : PlainComponent {
  bool MarksHull = false, MarksTurret = false;  // the part is marked in a view of the scene
  FIELDS(PlainComponent, MarksHull, MarksTurret)
};
struct OptionalStepMarker : PlainComponent {};  // the step can be skipped
struct StepSkippedComponent : PlainComponent {};
struct StepDoneComponent : PlainComponent {};

// On other entities.

struct TutorialsDisabledComponent : PlainComponent, SharedMarker {};  // on the user
struct TutorialBlocker : Behaviour, IComponent {};                    // no step starts while this panel is visible
/// A running step pauses while this panel is visible.
struct TutorialInterruption : Behaviour, IComponent {};
struct LeaveTutorialDialog : Behaviour, IComponent {};

/// Calls `OnRunning` when a tutorial starts, so that its panel can close.
class TutorialRunningNotice : public Behaviour, public IComponent {
 public:
  EngineEvent<> OnRunning;
  FIELDS(Behaviour, OnRunning)
};
struct TutorialRunningEvent : EcsEvent {};  // to the entity of a TutorialRunningNotice

// To a step.

struct StepStartingEvent : EcsEvent {};
struct StepCompletedEvent : EcsEvent {};
struct StepSkippedEvent : EcsEvent {};
struct StepConditionMetEvent : EcsEvent {};
struct StepNoticeEvent : EcsEvent {};
struct MessageConfirmedEvent : EcsEvent {};
struct MessageClosedEvent : EcsEvent {};
/// Asks a step for its page number in the tutorial.
struct StepPageQueryEvent : EcsEvent {
  int PageIndex = 0, PageCount = 0;
  FIELDS(EcsEvent, PageIndex, PageCount)
};

// Sent between client and server. To the user.

struct TutorialStepStateEvent : EcsEvent, SharedMarker {
  explicit TutorialStepStateEvent(std::int64_t tutorial = 0, std::int64_t step = 0, bool completed = false)
      : TutorialId(tutorial), StepId(step), Completed(completed) {}
  std::int64_t TutorialId, StepId;
  bool Completed;
  FIELDS(EcsEvent, TutorialId, StepId, Completed)
};
/// Reports that a tutorial has ended, or that a step waits for an answer.
struct TutorialIdEvent : EcsEvent, SharedMarker {
  std::int64_t Id = 0;
  FIELDS(EcsEvent, Id)
};
struct TutorialAnswerEvent : EcsEvent, SharedMarker {
  std::int64_t StepId = 0;
  bool Accepted = false;
  FIELDS(EcsEvent, StepId, Accepted)
};

// Other events.

struct StepConfirmedEvent : EcsEvent {};  // sent without a target
/// Asks whether a step must not start yet. To the entity of the step's trigger.
struct StepStartBlockedQueryEvent : EcsEvent {
  bool Blocked = false;
};
struct TutorialStepRequestCloseEvent : EcsEvent {};  // sent by the button that leaves the tutorial
struct TutorialCloseRequestEvent : EcsEvent {};      // the player wants to leave the tutorial
struct CurrentTutorialEvent : EcsEvent {};           // the player wants to leave; to the running tutorial

}  // namespace game
