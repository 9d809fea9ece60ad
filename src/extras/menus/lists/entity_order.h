#pragma once

#include "framework/entity.h"
#include "framework/nodes/part_of.h"
#include "net/protocol/shared_marker.h"

namespace game {

class KeyedItemList;

struct OrderMarkComponent : PlainComponent, SharedMarker {};  // comes first,
struct OrderLateComponent : PlainComponent, SharedMarker {};  // or last with this as well
struct OrderKeyComponent : PlainComponent, SharedMarker {
  std::int32_t Key = 0;
  FIELDS(PlainComponent, Key)
};

/// Sorts rows by the marks and keys of their entities.
struct EntityViewComparer {
  static int Compare(const IEntity* a, const IEntity* b);  // 0 when one is missing
  static void SortList(KeyedItemList& list);               // whose rows have entities as their data
  static bool HasMark(const IEntity& entity) { return entity.HasComponentOf<OrderMarkComponent>(); }
  static bool HasLate(const IEntity& entity) { return entity.HasComponentOf<OrderLateComponent>(); }
  static int KeyOf(const IEntity& entity) { return PartOf<OrderKeyComponent>(entity).Key; }
};

}  // namespace game
