#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "model/battle/battle_mode.h"
#include "net/protocol/shared_marker.h"

namespace game {

enum class RoomVariantKind : std::uint8_t { Normal, LowGravity, HighGravity };
NAMES(RoomVariantKind, Normal, LowGravity, HighGravity)

/// What the player chooses for a battle room of his own.
struct BattleRoomSettings {
  BattleModeKind Mode = {};
  std::int64_t MapEntityId = 0;
  std::int32_t PrimaryLimit = 0;    // players
  std::int32_t SecondaryLimit = 0;  // minutes
  std::int32_t ExtraValue = 0;
  bool FlagA = false;  // friendly fire
  RoomVariantKind Variant = {};
  bool FlagB = false;  // the map's border destroys
  bool FlagC = false;  // modules count
  RECORD(Mode, MapEntityId, PrimaryLimit, SecondaryLimit, ExtraValue, FlagA, Variant, FlagB, FlagC)

  static BattleRoomSettings LoadLast();
  static void SaveLast(const BattleRoomSettings& settings, int variantIndex);
  std::string ToText() const;
};

/// To the server, on the user: opens a room, or changes the one that he is in.
struct BattleRoomRequestEvent : EcsEvent, SharedMarker {
  BattleRoomSettings Settings;
  FIELDS(EcsEvent, Settings)
};

/// On a map that can be chosen.
struct MapModesComponent : PlainComponent, SharedMarker {
  std::vector<BattleModeKind> Modes;
  FIELDS(PlainComponent, Modes)
};
struct MapOpenMarker : PlainComponent, SharedMarker {};   // for everybody, not for testers only
struct MapImageRequestEvent : EcsEvent, SharedMarker {};  // on a map: the server adds the key of its picture

// On the room that the player is in.
struct RoomSettingsComponent : PlainComponent, SharedMarker {
  BattleRoomSettings Settings;
  FIELDS(PlainComponent, Settings)
};
struct RoomOwnerMarker : PlainComponent, SharedMarker {};  // it is his own

// On the user.
struct PartyMemberMarker : PlainComponent, SharedMarker {};
struct PartyLeaderMarker : PlainComponent, SharedMarker {};

/// On the user: so much of the first currency is missing.
struct ShortfallEvent : EcsEvent {
  std::int64_t Amount = 0;
  FIELDS(EcsEvent, Amount)
};

}  // namespace game
