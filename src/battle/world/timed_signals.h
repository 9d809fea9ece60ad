#pragma once

#include "battle/weapons/timestamped_component.h"
#include "framework/engine/event_builder.h"
#include "net/protocol/shared_marker.h"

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
struct SignalPendingMarker : PlainComponent {};  // until the signal

/// Counts down from its reload value with every shot, and starts anew after 1.
struct CountdownReload : PlainComponent, SharedMarker {
  int Reload = 0;
  FIELDS(PlainComponent, Reload)
};
struct CountdownCount : PlainComponent {
  int Count = 0;
  FIELDS(PlainComponent, Count)
};
struct ShotCounter : PlainComponent, SharedMarker {
  int Count = 0;
  FIELDS(PlainComponent, Count)
  int Next() { return ++Count; }
};
// They ask a weapon with a counter for the number of its last shot: who shows the shot, and who shows what it hit.
struct ShotNumberEvent : EcsEvent {
  int Number = 0;
  FIELDS(EcsEvent, Number)
};
struct HitNumberEvent : EcsEvent {
  int Number = 0;
  FIELDS(EcsEvent, Number)
};

/// Asks everybody; yes, unless one of them sets the flag.
struct VetoQuery : EcsEvent {
  bool Vetoed = false;
  FIELDS(EcsEvent, Vetoed)
  static bool Ask();
};

/// Seconds since the component was made.
float Elapsed(const TimestampedComponent& stamp);

}  // namespace game
