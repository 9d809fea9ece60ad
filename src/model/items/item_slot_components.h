#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// A player can have several vehicles, each in a slot. The components below are on the market's entities for new slots.

struct CapacityLimited : PlainComponent, SharedMarker {};  // the number of slots is limited by `Capacity`
struct Capacity : PlainComponent, SharedMarker {
  std::int32_t Limit = 0;  // number of slots that a player can have
  FIELDS(PlainComponent, Limit)
};
struct LevelSlots : PlainComponent, SharedMarker {
  std::vector<std::int32_t> Levels;  // player levels that unlock one slot each
  FIELDS(PlainComponent, Levels)
};

// On an owned slot.
struct ItemDisplayName : EcsComponent, SharedMarker {
  std::string Name;  // chosen by the player
  FIELDS(EcsComponent, Name)
};
struct HiddenFromCount : PlainComponent, SharedMarker {};     // the slot does not count towards the capacity
struct TransferableMarker : PlainComponent, SharedMarker {};  // the slot is lent to the player

enum class HolderKind : std::uint8_t { Trial, Rental, Team };
NAMES(HolderKind, Trial, Rental, Team)
/// On the entity that lends slots to the player. A lent slot shows `Kind` in place of a name.
struct HolderKindComponent : PlainComponent, SharedMarker {
  HolderKind Kind = HolderKind::Trial;
  FIELDS(PlainComponent, Kind)
};

struct SelectedMarker : PlainComponent {};  // on the slot that the screen shows

/// To the server, on a lent slot and the user: the player wants to use the slot.
struct TransferRequestEvent : EcsEvent, SharedMarker {};
/// Asks an owned slot for its name.
struct DisplayNameQuery : EcsEvent {
  std::string Text;  // the answer
};

}  // namespace game
