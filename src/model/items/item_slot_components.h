#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// A player keeps several vehicles, each in a slot. These stand on the market's entities for further slots.

struct CapacityLimited : PlainComponent, SharedMarker {};  // a slot for sale
struct Capacity : PlainComponent, SharedMarker {
  std::int32_t Limit = 0;  // of slots that a player can have
  FIELDS(PlainComponent, Limit)
};
struct LevelSlots : PlainComponent, SharedMarker {
  std::vector<std::int32_t> Levels;  // at each a slot opens
  FIELDS(PlainComponent, Levels)
};

// On an owned slot.
struct ItemDisplayName : EcsComponent, SharedMarker {
  std::string Name;  // that the player gave it
  FIELDS(EcsComponent, Name)
};
struct HiddenFromCount : PlainComponent, SharedMarker {};     // it does not count against the capacity
struct TransferableMarker : PlainComponent, SharedMarker {};  // of somebody else, who lends it

enum class HolderKind : std::uint8_t { Trial, Rental, Team };
NAMES(HolderKind, Trial, Rental, Team)
/// In the player group of somebody who lends slots: what they are called.
struct HolderKindComponent : PlainComponent, SharedMarker {
  HolderKind Kind = HolderKind::Trial;
  FIELDS(PlainComponent, Kind)
};

struct SelectedMarker : PlainComponent {};  // on the slot that the screen shows

/// To the server, on a lent slot and the user.
struct TransferRequestEvent : EcsEvent, SharedMarker {};
/// To an owned slot.
struct DisplayNameQuery : EcsEvent {
  std::string Text;  // the answer
};

}  // namespace game
