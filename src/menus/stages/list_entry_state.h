#pragma once

#include "framework/entity.h"
#include "framework/injected.h"

namespace game {

class ItemModelProvider;
class ItemViewModel;

/// A reward: the id of an item, and an amount.
struct IdAmount {
  std::int64_t Id = 0, Amount = 0;
  RECORD(Id, Amount)

  static bool HasAmount(const std::optional<IdAmount>& record) { return record && record->IsPositive(); }
  bool IsPositive() const { return Amount > 0; }
  std::string ToText() const { return FormatText("{0} x {1}", Id, Amount); }
};

/// One entry of a list and its reward, as sent by the server.
struct ListEntryState {
  enum Status : std::int32_t {
    None = 0,
    FirstCount = 1,
    SecondCount = 2,
    ThirdCount = 4,
    Container = 8,
    Progress = 16
  };

  std::int32_t Code = None;  // if `None`, `StatusCode` uses the entry's first reward
  EntityId EntryId = 0;
  std::int64_t CountA = 0, CountB = 0, CountC = 0;
  std::optional<IdAmount> RefA, RefB;  // a container, and a progress item
  RECORD(Code, EntryId, CountA, CountB, CountC, RefA, RefB)

  std::int32_t StatusCode() const;
  bool IsNotable() const;
};

/// Answers questions about the player.
struct ServiceQueries {
  static std::int32_t IntValue();  // the player's level
  /// Returns the items to show first: weapons for a player with points, hulls for a new player.
  static std::vector<std::shared_ptr<ItemViewModel>> Choose();

  static inline Injected<ItemModelProvider> ItemModels;
};

}  // namespace game
