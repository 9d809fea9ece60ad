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

struct TutorialCompletedComponent : PlainComponent {};  // on a tutorial
struct StepDoneComponent : PlainComponent {};           // on a step
struct OptionalStepMarker : PlainComponent {};          // on a step that can be left out
struct TutorialsDisabledComponent : PlainComponent {};  // on the user

struct TutorialStepComponent : PlainComponent {
  std::int64_t StepId = 0;
  std::string Text;
  bool IsOptional = false;
  FIELDS(PlainComponent, StepId, Text, IsOptional)
};

/// Asks a step for its place among the steps of its tutorial.
struct StepPageQueryEvent : EcsEvent {
  int PageIndex = 0, PageCount = 0;
  FIELDS(EcsEvent, PageIndex, PageCount)
};
/// A tutorial, or a step, is over; to its entity.
struct TutorialIdEvent : EcsEvent {
  std::int64_t Id = 0;
  FIELDS(EcsEvent, Id)
};

}  // namespace game
