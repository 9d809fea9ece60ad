#pragma once

#include "framework/component.h"
#include "framework/engine/event_builder.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

/// Sends DeadlineReachedEvent to its entity in the last second before the deadline.
struct DeadlineComponent : PlainComponent, SharedMarker {
  GameTime Start, Deadline;
  FIELDS(PlainComponent, Start, Deadline)
};
struct DeadlineReachedEvent : EcsEvent {};
struct DeadlineRecheckEvent : EcsEvent {};

/// Sends DelayedSignalEvent to its entity after a delay, unless the component is removed before.
struct DelayedSignalComponent : PlainComponent, SharedMarker {
  GameTime StartTime;
  float Delay = 0;  // seconds
  bool Done = false;
  FIELDS(PlainComponent, StartTime, Delay, Done)

  ScheduledEvent Pending;
};
struct DelayedSignalEvent : EcsEvent {};
/// On an entity whose DelayedSignalComponent has not sent its event yet.
struct SignalPendingMarker : PlainComponent, SharedMarker {};

}  // namespace game
