#pragma once

#include "framework/component.h"
#include "framework/scene/entity_behaviour.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/text.h"
#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace game {

// On the player's vehicle or weapon.

/// Numbers of the sprites that the gauges show.
struct VehicleIconsComponent : PlainComponent, SharedMarker {
  std::int64_t Weapon = 0, Vehicle = 0;
  FIELDS(PlainComponent, Weapon, Vehicle)
};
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
/// The player's vehicle has its display.
struct HudShownMarker : PlainComponent {};

// On the display; texts come with its prefab.

/// What the status line says while the battle has not begun, and when it has.
struct HudWaitingStatus : Behaviour, IComponent {
  LocalizedKey Text;
  FIELDS(Behaviour, Text)
};
struct HudFightStatus : Behaviour, IComponent {
  LocalizedKey Text;
  FIELDS(Behaviour, Text)
};
struct HudDestroyedStatus : Behaviour, IComponent {
  LocalizedKey Text;
  FIELDS(Behaviour, Text)
};
/// What the feed says when the weapon is full.
struct HudChargedText : Behaviour, IComponent {
  LocalizedKey Text;
  FIELDS(Behaviour, Text)
};
/// The scores of both sides.
struct HudTeamValues : Behaviour, IComponent {
  Ref<platform::Text> First, Second;
  FIELDS(Behaviour, First, Second)
};
/// On whatever stands below the display's root, also on its entity.
struct HudParentLink : Behaviour, IComponent {
  Ref<EntityBehaviour> Root;
  FIELDS(Behaviour, Root)
};
struct HudPartMarker : PlainComponent {};

}  // namespace game
