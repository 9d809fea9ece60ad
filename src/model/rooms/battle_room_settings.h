#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "model/battle/battle_mode.h"
#include "net/protocol/shared_marker.h"

namespace game {

enum class RoomVariantKind : std::uint8_t { Normal, LowGravity, HighGravity };
NAMES(RoomVariantKind, Normal, LowGravity, HighGravity)

/// The settings that a player chooses for a battle room.
struct BattleRoomSettings {
  BattleModeKind Mode = {};
  std::int64_t MapEntityId = 0;
  std::int32_t PrimaryLimit = 0;    // players
  std::int32_t SecondaryLimit = 0;  // minutes
  std::int32_t ExtraValue = 0;
  bool FlagA = false;  // friendly fire
  RoomVariantKind Variant = {};
  bool FlagB = false;  // the map's border destroys vehicles
  bool FlagC = false;  // modules are allowed
  RECORD(Mode, MapEntityId, PrimaryLimit, SecondaryLimit, ExtraValue, FlagA, Variant, FlagB, FlagC)

  static BattleRoomSettings LoadLast();
  static void SaveLast(const BattleRoomSettings& settings, int variantIndex);
  std::string ToText() const;
};

/// To the user, and forwarded to the server: opens a room, or changes the user's room.
struct BattleRoomRequestEvent : EcsEvent, SharedMarker {
  BattleRoomSettings Settings;
  FIELDS(EcsEvent, Settings)
};

/// On a map that can be chosen.
struct MapModesComponent : PlainComponent, SharedMarker {
  std::vector<BattleModeKind> Modes;
  FIELDS(PlainComponent, Modes)
};
struct MapOpenMarker : PlainComponent, SharedMarker {};   // all players can choose the map, not only testers
struct MapImageRequestEvent : EcsEvent, SharedMarker {};  // on a map: the server adds the key of its picture

// On the room that the player is in.
struct RoomSettingsComponent : PlainComponent, SharedMarker {
  BattleRoomSettings Settings;
  FIELDS(PlainComponent, Settings)
};
struct RoomOwnerMarker : PlainComponent, SharedMarker {};  // the user owns the room

// On the user.
struct PartyMemberMarker : PlainComponent, SharedMarker {};
struct PartyLeaderMarker : PlainComponent, SharedMarker {};

/// To the user: this amount of the first currency is missing for a purchase.
struct ShortfallEvent : EcsEvent {
  std::int64_t Amount = 0;
  FIELDS(EcsEvent, Amount)
};

}  // namespace game
