#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Counts down from its reload value with every shot, and starts anew after 1.
struct CountdownReload : PlainComponent, SharedMarker {
  int Reload = 0;
  FIELDS(PlainComponent, Reload)
};
struct CountdownCount : PlainComponent {
  int Count = 0;
  FIELDS(PlainComponent, Count)
};
/// Counts the shots.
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

}  // namespace game
