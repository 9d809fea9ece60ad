#pragma once

#include "framework/component.h"
#include "framework/engine/event_builder.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

/// The entity hears when this moment is near.
struct DeadlineComponent : PlainComponent, SharedMarker {
  GameTime Start, Deadline;
  FIELDS(PlainComponent, Start, Deadline)
};
struct DeadlineReachedEvent : EcsEvent {};  // up to a second early
struct DeadlineRecheckEvent : EcsEvent {};

/// Something that happens to the entity after a while, unless this is removed before.
struct DelayedSignalComponent : PlainComponent, SharedMarker {
  GameTime StartTime;
  float Delay = 0;  // seconds
  bool Done = false;
  FIELDS(PlainComponent, StartTime, Delay, Done)

  ScheduledEvent Pending;
};
struct DelayedSignalEvent : EcsEvent {};
/// On the entity until then.
struct SignalPendingMarker : PlainComponent, SharedMarker {};

}  // namespace game
