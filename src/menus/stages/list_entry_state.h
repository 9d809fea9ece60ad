#pragma once

#include "framework/entity.h"
#include "framework/injected.h"

namespace game {

class ItemModelProvider;
class ItemViewModel;

/// A reward that an entry names.
struct IdAmount {
  std::int64_t Id = 0, Amount = 0;
  RECORD(Id, Amount)

  static bool HasAmount(const std::optional<IdAmount>& record) { return record && record->IsPositive(); }
  bool IsPositive() const { return Amount > 0; }
  std::string ToText() const { return FormatText("{0} x {1}", Id, Amount); }
};

/// What one entry of a list stands for, as the server tells it.
struct ListEntryState {
  enum Status : std::int32_t {
    None = 0,
    FirstCount = 1,
    SecondCount = 2,
    ThirdCount = 4,
    Container = 8,
    Progress = 16
  };

  std::int32_t Code = None;  // none: the first thing that it has decides
  EntityId EntryId = 0;
  std::int64_t CountA = 0, CountB = 0, CountC = 0;
  std::optional<IdAmount> RefA, RefB;  // a container; progress for an item
  RECORD(Code, EntryId, CountA, CountB, CountC, RefA, RefB)

  std::int32_t StatusCode() const;
  bool IsNotable() const;
};

/// Questions about the person at this machine.
struct ServiceQueries {
  static std::int32_t IntValue();  // the level
  /// What is worth a look first: weapons for somebody with points, hulls for a newcomer.
  static std::vector<std::shared_ptr<ItemViewModel>> Choose();

  static inline Injected<ItemModelProvider> ItemModels;
};

}  // namespace game
