#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// A module that a player had in a battle.
struct UpgradeEntry {
  EntityId ItemId = 0;
  std::int32_t Level = 0;
  RECORD(ItemId, Level)
};

/// How one player has done in a battle.
struct ResultRecord {
  EntityId RecordId = 0;  // of the player
  std::string Name;
  std::int32_t Priority = 0;                                    // the score
  EntityId ItemIdA = 0, ItemIdB = 0, ItemIdC = 0, ItemIdD = 0;  // paints of hull and weapon, hull, weapon
  std::vector<UpgradeEntry> Items;
  RECORD(RecordId, Name, Priority, ItemIdA, ItemIdB, ItemIdC, ItemIdD, Items)
};

/// The result of a battle: the players of the two sides, or in the third list all of them; the best come first.
struct IdLookupTables {
  bool Done = false;    // a battle that earns nothing
  bool Closed = false;  // the user has only watched, and has no record
  std::uint8_t KindCode = 0;
  std::vector<ResultRecord> ListA, ListB, ListC;
  RECORD(Done, Closed, KindCode, ListA, ListB, ListC)

  const ResultRecord& Find(EntityId id) const;  // KeyNotFoundError
  std::string ToText() const;
};

/// On the user after a battle.
struct ResultComponent : PlainComponent, SharedMarker {
  IdLookupTables Tables;
  FIELDS(PlainComponent, Tables)
};

}  // namespace game
