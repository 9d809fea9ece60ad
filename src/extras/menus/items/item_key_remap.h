#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// An item in a list from the server. IdRemap replaces its keys.
struct ItemKeyEntry {
  EntityId PrimaryKey = 0;
  std::optional<EntityId> SecondaryKey;
  RECORD(PrimaryKey, SecondaryKey)
};
struct PendingItemList : PlainComponent, SharedMarker {
  std::vector<ItemKeyEntry> Entries;
  FIELDS(PlainComponent, Entries)
};
struct ItemListPair : PlainComponent, SharedMarker {
  std::vector<ItemKeyEntry> First, Second;  // IdRemap does not replace the secondary keys of `First`
  FIELDS(PlainComponent, First, Second)
};
/// From the server: replaces the keys of items.
struct IdRemap : EcsEvent, SharedMarker {
  OrderedMap<EntityId, EntityId> PrimaryMap, SecondaryMap;
  FIELDS(EcsEvent, PrimaryMap, SecondaryMap)
};

}  // namespace game
