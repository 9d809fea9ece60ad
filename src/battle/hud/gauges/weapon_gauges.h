#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace game {

// Data for the gauge of the player's weapon.

/// The value of the gauge when it started to drain.
struct GaugeSnapshotComponent : PlainComponent {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
/// On a weapon: its gauge rises from `Level` to `Level + 1` within `Duration`.
struct GaugeCountdownComponent : PlainComponent, SharedMarker {
  float Duration = 0, Level = 0;  // `Duration` is in seconds
  GameTime Start;
  FIELDS(PlainComponent, Duration, Level, Start)

  float GaugeValue() const;  // stays at `Level + 1` when the countdown is over
  bool IsOver() const { return GameTime::Now() - Start > Duration; }
};
/// To the weapon, after its countdown was removed: the gauge shows the weapon itself again.
struct GaugeCountdownOverEvent : EcsEvent {};
/// The text for the news feed when the weapon is fully charged.
struct HudChargedText : Behaviour, IComponent {
  LocalizedKey Text;
  FIELDS(Behaviour, Text)
};

}  // namespace game
