#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a weapon: its CountdownCount counts down with every shot. After 1, the count restarts at `Reload`.
struct CountdownReload : PlainComponent, SharedMarker {
  int Reload = 0;
  FIELDS(PlainComponent, Reload)
};
struct CountdownCount : PlainComponent {
  int Count = 0;
  FIELDS(PlainComponent, Count)
};
/// Counts the shots of a weapon.
struct ShotCounter : PlainComponent, SharedMarker {
  int Count = 0;
  FIELDS(PlainComponent, Count)
  int Next() { return ++Count; }
};
// To a weapon with a ShotCounter: asks for the number of its last shot, for effects of the shot or of its hits.
struct ShotNumberEvent : EcsEvent {
  int Number = 0;
  FIELDS(EcsEvent, Number)
};
struct HitNumberEvent : EcsEvent {
  int Number = 0;
  FIELDS(EcsEvent, Number)
};

}  // namespace game
