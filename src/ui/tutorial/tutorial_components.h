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
  std::vector<std::int64_t> Prerequisites;  // tutorials that come first
  FIELDS(PlainComponent, Prerequisites)
};
struct RunningTutorialComponent : PlainComponent {};  // on one at most, from its first step until it is completed
struct TutorialCompletedComponent : PlainComponent {};

// On a step.

struct TutorialStepComponent : PlainComponent {
  std::int64_t StepId = 0;
  std::string Text;
  bool IsOptional = false;
  FIELDS(PlainComponent, StepId, Text, IsOptional)
};
struct StepItemComponent : PlainComponent {
  EntityId ItemId = 0;  // on the market: what the step is about
  FIELDS(PlainComponent, ItemId)
};
struct StepTagsComponent : PlainComponent {
  bool MarksHull = false, MarksTurret = false;  // in a view of the scene
  FIELDS(PlainComponent, MarksHull, MarksTurret)
};
struct OptionalStepMarker : PlainComponent {};  // it can be left out
struct StepSkippedComponent : PlainComponent {};
struct StepDoneComponent : PlainComponent {};

// Elsewhere.

struct TutorialsDisabledComponent : PlainComponent, SharedMarker {};  // on the user
struct TutorialBlocker : Behaviour, IComponent {};                    // no step starts while a panel with it shows
struct TutorialInterruption : Behaviour, IComponent {};               // a running one makes way for a panel with it
struct LeaveTutorialDialog : Behaviour, IComponent {};

/// On a panel that makes way when a tutorial runs.
class TutorialRunningNotice : public Behaviour, public IComponent {
 public:
  EngineEvent<> OnRunning;
  FIELDS(Behaviour, OnRunning)
};
struct TutorialRunningEvent : EcsEvent {};  // to its entity

// To a step.

struct StepStartingEvent : EcsEvent {};
struct StepCompletedEvent : EcsEvent {};
struct StepSkippedEvent : EcsEvent {};
struct StepConditionMetEvent : EcsEvent {};
struct StepNoticeEvent : EcsEvent {};
struct MessageConfirmedEvent : EcsEvent {};
struct MessageClosedEvent : EcsEvent {};
/// Asks it for its place among the steps of its tutorial.
struct StepPageQueryEvent : EcsEvent {
  int PageIndex = 0, PageCount = 0;
  FIELDS(EcsEvent, PageIndex, PageCount)
};

// Between client and server, on the user.

struct TutorialStepStateEvent : EcsEvent, SharedMarker {
  explicit TutorialStepStateEvent(std::int64_t tutorial = 0, std::int64_t step = 0, bool completed = false)
      : TutorialId(tutorial), StepId(step), Completed(completed) {}
  std::int64_t TutorialId, StepId;
  bool Completed;
  FIELDS(EcsEvent, TutorialId, StepId, Completed)
};
/// A tutorial is over, or a step waits for its answer.
struct TutorialIdEvent : EcsEvent, SharedMarker {
  std::int64_t Id = 0;
  FIELDS(EcsEvent, Id)
};
struct TutorialAnswerEvent : EcsEvent, SharedMarker {
  std::int64_t StepId = 0;
  bool Accepted = false;
  FIELDS(EcsEvent, StepId, Accepted)
};

// Others.

struct StepConfirmedEvent : EcsEvent {};  // to nobody in particular
/// To the entity of a trigger, before its step starts.
struct StepStartBlockedQueryEvent : EcsEvent {
  bool Blocked = false;
};
struct TutorialStepRequestCloseEvent : EcsEvent {};  // from a button
struct TutorialCloseRequestEvent : EcsEvent {};      // the player wants to leave the tutorial
struct CurrentTutorialEvent : EcsEvent {};           // the same, passed on to the running one

}  // namespace game
