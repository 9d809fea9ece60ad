/*
 * Remembers the last battle room settings in PlayerPrefs and registers the room's components and
 * events. SaveLast and LoadLast mirror each other: they share the keys and the encoding of each
 * value, so a change to one needs the same change in the other.
 */
#include "model/rooms/battle_room_settings.h"

#include "platform/machine/preferences.h"

namespace game {
namespace {

constexpr std::string_view RoomModeKey = "room.mode", RoomMapKey = "room.map";
constexpr std::string_view RoomPrimaryLimitKey = "room.primaryLimit", RoomSecondaryLimitKey = "room.secondaryLimit";
constexpr std::string_view RoomExtraValueKey = "room.extraValue", RoomVariantKey = "room.variant";
constexpr std::string_view RoomFlagAKey = "room.flagA", RoomFlagBKey = "room.flagBOff", RoomFlagCKey = "room.flagCOff";

// Falls back to the first variant for an index outside the list. With three variants, 2 gives the
// third, while 3 and -1 give the first.
RoomVariantKind VariantAt(int index) {
  const auto& variants = AllOf<RoomVariantKind>();
  return variants[index >= 0 && index < std::ssize(variants) ? index : 0];
}

}  // namespace

REGISTER(BattleRoomRequestEvent);
REGISTER(MapModesComponent);
REGISTER(MapOpenMarker);
REGISTER(MapImageRequestEvent);
REGISTER(RoomSettingsComponent);
REGISTER(RoomOwnerMarker);
REGISTER(PartyMemberMarker);
REGISTER(PartyLeaderMarker);

// The initializers have to follow the order in which the fields are declared. Mode is stored as
// the number of its enum value, so renumbering BattleModeKind would change what stored settings
// mean.
BattleRoomSettings BattleRoomSettings::LoadLast() {
  return {.Mode = static_cast<BattleModeKind>(PlayerPrefs::GetInt(RoomModeKey)),
          .MapEntityId = PlayerPrefs::GetInt(RoomMapKey),
          .PrimaryLimit = PlayerPrefs::GetInt(RoomPrimaryLimitKey),
          .SecondaryLimit = PlayerPrefs::GetInt(RoomSecondaryLimitKey),
          .ExtraValue = PlayerPrefs::GetInt(RoomExtraValueKey),
          .FlagA = PlayerPrefs::GetInt(RoomFlagAKey) != 0,
          .Variant = VariantAt(PlayerPrefs::GetInt(RoomVariantKey)),
          .FlagB = PlayerPrefs::GetInt(RoomFlagBKey) == 0,
          .FlagC = PlayerPrefs::GetInt(RoomFlagCKey) == 0};
}

// The variant is taken from variantIndex, not from settings.Variant. It has to be the position in
// AllOf<RoomVariantKind>(), because VariantAt looks it up there.
void BattleRoomSettings::SaveLast(const BattleRoomSettings& settings, int variantIndex) {
  PlayerPrefs::SetInt(RoomModeKey, static_cast<int>(settings.Mode));
  PlayerPrefs::SetInt(RoomMapKey, static_cast<std::int32_t>(settings.MapEntityId));
  PlayerPrefs::SetInt(RoomPrimaryLimitKey, settings.PrimaryLimit);
  PlayerPrefs::SetInt(RoomSecondaryLimitKey, settings.SecondaryLimit);
  PlayerPrefs::SetInt(RoomExtraValueKey, settings.ExtraValue);
  PlayerPrefs::SetInt(RoomFlagAKey, settings.FlagA ? 1 : 0);
  PlayerPrefs::SetInt(RoomVariantKey, variantIndex);
  // B and C are stored inverted, unlike A: 0 means on, which LoadLast undoes by comparing with 0.
  PlayerPrefs::SetInt(RoomFlagBKey, settings.FlagB ? 0 : 1);
  PlayerPrefs::SetInt(RoomFlagCKey, settings.FlagC ? 0 : 1);
  PlayerPrefs::Save();
}

std::string BattleRoomSettings::ToText() const {
  return FormatText("{0} on map {1}, limits {2} and {3}, extra {4}, A {5}, {6}, B {7}, C {8}", Mode, MapEntityId,
                    PrimaryLimit, SecondaryLimit, ExtraValue, FlagA, Variant, FlagB, FlagC);
}

}  // namespace game
