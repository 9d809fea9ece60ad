#pragma once

#include "framework/component.h"
#include "framework/injected.h"
#include "model/battle/battle_mode.h"
#include "net/protocol/shared_marker.h"

namespace game {

class IConfigProvider;
class IEntity;

// What a battle's entity carries for each of the five mode codes.
struct FreeForAllModeMarker : PlainComponent, SharedMarker {};
struct TeamModeMarker : PlainComponent, SharedMarker {};
struct ObjectiveModeMarker : PlainComponent, SharedMarker {};
struct ControlModeMarker : PlainComponent, SharedMarker {};
struct SurvivalModeMarker : PlainComponent, SharedMarker {};

struct ModeRules {
  static bool IsZeroOrFour(std::uint8_t mode) { return mode == 0 || mode == 4; }
  /// Returns false if everyone plays for himself.
  static bool HasSides(BattleModeKind mode) { return !IsZeroOrFour(static_cast<std::uint8_t>(mode)); }
  static const ClassInfo& TypeForMode(std::uint8_t mode);  // fails above 4
};

/// What the menus say of a mode; keys of texts.
struct ModeEntry {
  std::string Title, ValueCaption;
  RECORD(Title, ValueCaption)
};

struct ModeTableConfig : Described {
  OrderedMap<std::uint8_t, ModeEntry> Modes;
  FIELDS(Described, Modes)

  const ModeEntry& Get(std::uint8_t mode) const { return Modes.At(mode); }
};

/// Reads the configuration once, at its first use.
struct ModeTable {
  static constexpr std::string_view Path = "menu/modes";

  static const OrderedMap<std::uint8_t, ModeEntry>& Entries();
  static const ModeEntry& Get(std::uint8_t mode) { return Entries().At(mode); }

  static inline Injected<IConfigProvider> Provider;
};

// On the user: he may open rooms of modes that are closed to others.
struct FullPrivilegeMarker : PlainComponent, SharedMarker {};
struct TesterPrivilegeMarker : PlainComponent, SharedMarker {};

/// Who may use what.
struct AvailabilityRule {
  OrderedMap<std::int32_t, std::int32_t> Modes;  // 1: either privilege, 2: the full one; all else is open
  RECORD(Modes)
  std::optional<std::int32_t> FixedId;  // is allowed in any case

  bool Allows(std::int32_t id, const IEntity& entity) const;
  static bool AllowsForMode(std::int32_t mode, const IEntity& entity);
};

struct SettingsConfigReader {
  static AvailabilityRule Read(IConfigProvider& provider);  // of the modes of a battle room
};

}  // namespace game
