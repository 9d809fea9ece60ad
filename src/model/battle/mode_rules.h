#pragma once

#include "framework/component.h"
#include "framework/injected.h"
#include "model/battle/battle_mode.h"
#include "net/protocol/shared_marker.h"

namespace game {

class IConfigProvider;
class IEntity;

// Markers on the entity of a battle, one for each of the five modes.
struct FreeForAllModeMarker : PlainComponent, SharedMarker {};
struct TeamModeMarker : PlainComponent, SharedMarker {};
struct ObjectiveModeMarker : PlainComponent, SharedMarker {};
struct ControlModeMarker : PlainComponent, SharedMarker {};
struct SurvivalModeMarker : PlainComponent, SharedMarker {};

struct ModeRules {
  static bool IsZeroOrFour(std::uint8_t mode) { return mode == 0 || mode == 4; }  // true for modes without sides
  /// Returns false for modes in which every player fights alone.
  static bool HasSides(BattleModeKind mode) { return !IsZeroOrFour(static_cast<std::uint8_t>(mode)); }
  static const ClassInfo& TypeForMode(std::uint8_t mode);  // throws for a mode above 4
};

/// Keys of the texts that menus show for a mode.
struct ModeEntry {
  std::string Title, ValueCaption;
  RECORD(Title, ValueCaption)
};

struct ModeTableConfig : Described {
  OrderedMap<std::uint8_t, ModeEntry> Modes;
  FIELDS(Described, Modes)

  const ModeEntry& Get(std::uint8_t mode) const { return Modes.At(mode); }
};

/// Reads the texts from the configuration at the first use.
struct ModeTable {
  static constexpr std::string_view Path = "menu/modes";

  static const OrderedMap<std::uint8_t, ModeEntry>& Entries();
  static const ModeEntry& Get(std::uint8_t mode) { return Entries().At(mode); }

  static inline Injected<IConfigProvider> Provider;
};

// On the user: permission to open rooms in modes that are closed to others.
struct FullPrivilegeMarker : PlainComponent, SharedMarker {};
struct TesterPrivilegeMarker : PlainComponent, SharedMarker {};

/// Which players may use which modes.
struct AvailabilityRule {
  // Required privilege by mode: 1 is either privilege, 2 is the full one. Modes that are not listed are open to all.
  OrderedMap<std::int32_t, std::int32_t> Modes;
  RECORD(Modes)
  std::optional<std::int32_t> FixedId;  // number of a mode that is always allowed

  bool Allows(std::int32_t id, const IEntity& entity) const;
  static bool AllowsForMode(std::int32_t mode, const IEntity& entity);
};

struct SettingsConfigReader {
  static AvailabilityRule Read(IConfigProvider& provider);  // returns the rule for battle rooms
};

}  // namespace game
