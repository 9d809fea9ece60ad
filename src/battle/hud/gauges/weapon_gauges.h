#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace game {

// The gauge of the player's weapon.

/// Where the weapon's gauge stood when it began to empty.
struct GaugeSnapshotComponent : PlainComponent {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
/// The weapon's gauge runs from its level to the next one.
struct GaugeCountdownComponent : PlainComponent, SharedMarker {
  float Duration = 0, Level = 0;  // seconds
  GameTime Start;
  FIELDS(PlainComponent, Duration, Level, Start)

  float GaugeValue() const;  // level + 1 once it is over
  bool IsOver() const { return GameTime::Now() - Start > Duration; }
};
/// What the feed says when the weapon is full.
struct HudChargedText : Behaviour, IComponent {
  LocalizedKey Text;
  FIELDS(Behaviour, Text)
};

}  // namespace game
